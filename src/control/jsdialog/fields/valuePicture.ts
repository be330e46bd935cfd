/** The chosen entry of a combobox as the engine draws it, in the place of its text. */

import { countRequest, createPicture, picturesOf, RequestOnDemandRender } from '../builder/entryPictures';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import type { ComboboxEntry } from './comboboxEntries';

export class ValuePicture {
	private position = -1;
	private image?: HTMLImageElement;

	constructor(
		private readonly box: HTMLElement,
		private readonly id: string,
		private readonly entries: ComboboxEntry[],
		private readonly builder: JSDialogBuilder,
	) {}

	/** Follows the choice. The text shows where there is no picture, or none yet. */
	show(position: number): void {
		this.position = position;
		this.image?.remove();
		this.image = undefined;
		this.box.classList.remove('ui-combobox-rendered-value');
		if (!this.entries[position]?.isPicture) return;
		this.update(position);
		if (this.image) return;
		countRequest(this.id, position);
		const isAlive = () => this.box.isConnected;
		// The box stands in its window by then.
		queueMicrotask(() => RequestOnDemandRender(this.builder, 'combobox', this.id, position, isAlive));
	}

	/** The engine has drawn the entry. */
	update(position: number): void {
		const address = picturesOf(this.builder, this.id).images.get(String(position));
		if (position !== this.position || !address) return;
		this.image?.remove();
		this.image = createPicture(address, 'ui-combobox-value-preview', this.entries[position].text);
		this.box.append(this.image);
		this.box.classList.add('ui-combobox-rendered-value');
	}
}
