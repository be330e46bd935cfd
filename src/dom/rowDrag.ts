/** The row of a list that people drag to another place. The browser takes the focus off the page meanwhile. */

/** All lists show where it can be dropped. */
export function highlightAllTreeViews(on: boolean): void {
	for (const list of document.querySelectorAll('.ui-treeview')) list.classList.toggle('droptarget', on);
}

export function isDnDActive(): boolean {
	return document.querySelector('.droptarget') !== null;
}
