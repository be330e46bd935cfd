/** The panels of extensions, one below the other in a column beside the document. */

import type { DocumentView } from '../../../map/DocumentView';
import { panes } from '../../../map/view/focusRing';
import { addDockFrame } from '../../docks/dockFrame';
import { addColumn, giveRoomBack, makeRoomFor } from '../../docks/takeTurns';
import './extensionFrames.css';

export class PanelColumn {
	private readonly wrapper = document.createElement('div');
	private count = 0;

	constructor(private readonly map: DocumentView) {
		const { wrapper } = this;
		wrapper.id = 'extensions-dock-wrapper';
		document.getElementById('sidebar-dock-wrapper')!.after(wrapper);
		addColumn(wrapper, { close: () => this.setVisible(false) });
		panes.push({
			available: () => this.isVisible,
			hasFocus: () => wrapper.contains(document.activeElement),
			focus() {
				wrapper.querySelector('iframe')?.focus();
				return wrapper.contains(document.activeElement);
			},
		});
	}

	/** The others may have taken its room for now. */
	get isVisible(): boolean {
		return this.wrapper.classList.contains('visible');
	}

	/** What it gives takes the panel away again. */
	add(name: string, frame: HTMLIFrameElement, close: () => void): (whenDone: Promise<void>) => void {
		const panel = document.createElement('section');
		panel.id = `extension-panel-${++this.count}`;
		panel.append(frame);
		this.wrapper.append(panel);
		addDockFrame(this.map, panel, frame, close).textContent = name;
		this.setVisible(true);
		return (whenDone) => this.remove(panel, whenDone);
	}

	/** From sight at once, and for good once its page has ended what it does. The document has the keyboard again. */
	private remove(panel: HTMLElement, whenDone: Promise<void>): void {
		const hadFocus = panel.contains(document.activeElement);
		panel.hidden = true;
		if (!this.wrapper.querySelector('section:not([hidden])')) this.setVisible(false);
		if (hadFocus) this.map.focus();
		void whenDone.then(() => panel.remove());
	}

	setVisible(isVisible: boolean): void {
		if (isVisible === this.isVisible) return;
		this.map._docLayer.recalculateZoomOnResize();
		this.wrapper.classList.toggle('visible', isVisible);
		if (isVisible) makeRoomFor(this.wrapper);
		else giveRoomBack(this.wrapper);
	}
}

let column: PanelColumn | undefined;

export function panelColumnOf(map: DocumentView): PanelColumn {
	column ??= new PanelColumn(map);
	return column;
}
