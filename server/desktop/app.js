/*
 * What the desktop app gives to its pages, as far as a browser can do it: the first script of pages with "app=desktop" in
 * their address. It opens documents in the place of the one that is there.
 */

window.ThisIsTheMacOSApp = true;

window.postMobileMessage = (message) => {
	const [, file, draft] = /^opendoc file=(\S+)( draft=true)?$/.exec(message) ?? [];
	if (file) openDocument(decodeURIComponent(file), Boolean(draft)).catch((error) => alert(error.message));
};

/**
 * A draft is a copy. Its name is the last part of the address, or stands behind a "#".
 *
 * @param {string} address
 * @param {boolean} isDraft
 */
async function openDocument(address, isDraft) {
	const page = new URL('vexa.html', location.href);
	page.searchParams.set('app', 'desktop');
	page.searchParams.set('WOPISrc', isDraft ? await copy(address) : address);
	location.assign(page.href);
}

/** @param {string} address */
async function copy(address) {
	const { href, pathname, hash } = new URL(address, location.href);
	const name = decodeURIComponent(hash.slice(1) || (pathname.split('/').pop() ?? ''));
	const file = await fetch(href);
	if (!file.ok) throw new Error(`${name} could not be read.`);
	const answer = await fetch(`drafts?name=${encodeURIComponent(name)}`, {
		method: 'POST',
		body: await file.blob(),
	});
	if (!answer.ok) throw new Error(`${name} can't be opened here.`);
	return answer.text();
}

// The app closes the window of a document that has been closed. Here the start screen comes back.
window.addEventListener('DOMContentLoaded', () => {
	const start = () => location.assign('vexa.html?app=desktop&starterMode=true');
	new MutationObserver(start).observe(document.body, { attributeFilter: ['hidden'] });
});
