/** Pointers in the header, beside its buttons. */

import type { DocumentView } from '../../map/DocumentView';

const controls = 'button, a, input, select, [tabindex], [contenteditable]';

/** Who presses there means the document: it has the keyboard afterwards. */
export function leadToDocument(map: DocumentView): void {
	const header = document.getElementById('toolbar-wrapper');
	const { signal } = map;
	const isEmpty = ({ target }: Event) => !(target as Element).closest(controls);
	// Or nothing would have the keyboard in between.
	header?.addEventListener('mousedown', (event) => isEmpty(event) && event.preventDefault(), { signal });
	const onClick = (event: MouseEvent) => {
		if (!isEmpty(event)) return;
		map.fire('editorgotfocus');
		map.focus();
	};
	header?.addEventListener('click', onClick, { signal });
}

/** Menus for which a narrow window has no room are reached by the wheel, which turns up and down. */
export function scrollMenusByWheel({ signal }: DocumentView): void {
	const onWheel = (event: WheelEvent) => {
		const row = (event.target as Element).closest('ul');
		if (row?.id !== 'main-menu' || event.shiftKey || row.scrollWidth <= row.clientWidth) return;
		event.preventDefault();
		row.scrollLeft += event.deltaY;
	};
	document.querySelector<HTMLElement>('.main-nav')?.addEventListener('wheel', onWheel, { signal });
}
