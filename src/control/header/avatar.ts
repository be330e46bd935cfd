/** The face of somebody in the document: their picture, or their initials on their colour. */

export function createAvatar(
	cached: HTMLElement | undefined,
	viewId: number,
	username: string,
	extraInfo: { avatar?: string } | undefined,
	/** "#rrggbb" */
	color: string,
): HTMLElement {
	const avatar = cached ?? document.createElement('span');
	avatar.className = 'user-avatar';
	avatar.dataset.viewId = String(viewId);
	avatar.ariaHidden = 'true';
	avatar.style.setProperty('--person-color', color);
	// Drawn by the style sheet: as text they would be a part of what a button around them is called.
	avatar.dataset.initials = initialsOf(username);
	avatar.replaceChildren();
	if (extraInfo?.avatar) {
		const picture = document.createElement('img');
		picture.alt = '';
		// Until it comes, and if it doesn't, there are the initials.
		picture.addEventListener('load', () => {
			delete avatar.dataset.initials;
			avatar.replaceChildren(picture);
		});
		picture.src = extraInfo.avatar;
	}
	return avatar;
}

/** "Ada Lovelace" is AL. */
function initialsOf(username: string): string {
	const words = username.trim().split(/\s+/);
	const letters = [words[0], words.length > 1 ? words.at(-1) : ''].map((word) => [...(word ?? '')][0] ?? '');
	return letters.join('').toLocaleUpperCase();
}
