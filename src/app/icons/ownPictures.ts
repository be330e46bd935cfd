/** Which pictures a widget may show: the engine's own. One from elsewhere would tell its owner who reads what. */

import { console } from '../../core/console';

/** The address as it is, or nothing when the picture would be fetched from somebody else. */
export function ownPicture(address = ''): string {
	if (!address || isOwn(address)) return address;
	console.warn(`A picture from elsewhere isn't shown: ${address.slice(0, 200)}`);
	return '';
}

function isOwn(address: string): boolean {
	const url = URL.parse(address, document.baseURI);
	if (!url) return false;
	if (url.protocol === 'data:' || url.protocol === 'blob:') return true;
	// The page of an app comes from its files, and the rest from its server.
	return [location.href, window.makeHttpUrl('/')].some((own) => {
		const { protocol, host } = new URL(own, location.href);
		return url.protocol === protocol && url.host === host;
	});
}
