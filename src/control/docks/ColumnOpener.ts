/** The button over the document that opens the column beside it, while that is closed. On a large page it would lie over the text. */

import { QFUtil } from '../../app/QFUtil';
import { DomUtil } from '../../dom/DomUtil';
import type { Navigator } from '../../map/controls';
import type { DocumentView } from '../../map/DocumentView';
import { Tooltip } from '../tooltips/Tooltip';
import './navigator.css';

export class ColumnOpener {
	private readonly button: HTMLButtonElement;

	constructor(
		private readonly map: DocumentView,
		label: string,
		private readonly largestZoom: number,
		private readonly column: Navigator,
	) {
		this.button = createIconButton(map, 'navigator', label, () => column.requestShow());
		this.button.id = 'navigator-floating-icon';
		document.getElementById('document-and-notes')!.append(this.button);
		map.on('zoomend', this.update, this, map.signal);
	}

	update(): void {
		const hasRoom = this.map.getZoom() <= this.largestZoom;
		this.button.classList.toggle('visible', hasRoom && !this.column.isNavigationPanelVisible());
	}
}

/** A press leaves the focus where it is. */
export function createIconButton(
	map: DocumentView,
	icon: string,
	label: string,
	press: () => void,
): HTMLButtonElement {
	const button = document.createElement('button');
	button.type = 'button';
	button.ariaLabel = button.dataset.vexatip = label;
	const image = DomUtil.create('img', '', button);
	image.alt = '';
	QFUtil.setImage(image, `lc_${icon}.svg`, map);
	Tooltip.attachEventListener(button, map);
	button.addEventListener('mousedown', (event) => event.preventDefault());
	button.addEventListener('click', press);
	return button;
}
