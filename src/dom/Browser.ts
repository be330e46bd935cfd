/** What browser and system the page runs in, found once as it loads; also known to extensions as `K.Browser`. */

const agent = navigator.userAgent.toLowerCase();
const has = (text: string) => agent.includes(text);

const mobile = has('mobi') || has('android');
const edge = has('edge/');
const chrome = has('chrome/') && !edge;

export const Browser = {
	mac: navigator.platform.startsWith('Mac'),
	win: navigator.platform.startsWith('Win'),
	safari: has('safari/') && has('version/') && !has('android'),
	/** Other engines only call themselves "like Gecko". */
	gecko: has('gecko/'),
	/** The one before it became a Chromium. */
	edge,
	chrome,
	mobile,
	mobileWebkit: mobile && has('applewebkit'),
	retina: window.devicePixelRatio > 1,
	any3d: CSS.supports('transform', 'translate3d(0, 0, 0)'),
	lang: navigator.language,
	/** Only on encrypted pages and on this machine's own. */
	clipboardApiAvailable: typeof navigator.clipboard?.read === 'function',
};
