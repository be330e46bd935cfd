/** Who presses the header beside its buttons means the document: it has the keyboard afterwards. */

import type { DocumentView } from '../../map/DocumentView';

const controls = 'button, a, input, select, [tabindex], [contenteditable]';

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
