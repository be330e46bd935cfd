/**
 * What opens above the message box from a button below it: a list, a form in its place, and a question before something is
 * deleted. Escape leads back through them. One is open at a time.
 */

import { h } from '../../../dom/markup';
import type { AIChatSidebar } from '../AIChatSidebar';

let open: Picker | undefined;

export abstract class Picker {
	readonly element: HTMLElement;
	readonly chip: HTMLButtonElement;
	private goBack = () => this.close();

	constructor(
		protected readonly panel: AIChatSidebar,
		id: string,
	) {
		this.element = (<section id={`aichat-${id}-picker`} class="aichat-picker" hidden />) as HTMLElement;
		this.chip = (
			<button
				type="button"
				id={`aichat-${id}-chip`}
				class="aichat-picker-chip"
				aria-expanded="false"
				aria-controls={this.element.id}
				onClick={() => (this.isOpen ? this.close() : this.openList())}
			/>
		) as HTMLButtonElement;
		this.element.addEventListener('keydown', (event) => {
			if (event.key !== 'Escape' || event.defaultPrevented) return;
			event.preventDefault();
			this.goBack();
		});
		const { screen } = panel;
		screen.pickers.append(this.element);
		screen.chips.append(this.chip);
		// Who writes on has no use for it.
		screen.input.addEventListener('focus', () => this.close(false));
	}

	get isOpen(): boolean {
		return !this.element.hidden;
	}

	protected abstract openList(): void;

	/** In place of what is there. The first element that can be used gets the focus, unless there is a better one. */
	protected show(content: HTMLElement, goBack = () => this.close(), focused?: HTMLElement | null): void {
		if (this.panel.isProcessing) return;
		if (open !== this) open?.close(false);
		open = this;
		this.goBack = goBack;
		this.element.hidden = false;
		this.chip.ariaExpanded = 'true';
		this.element.replaceChildren(content);
		const target = focused ?? content.querySelector<HTMLElement>('input, button:not(:disabled)');
		target?.focus();
		this.element.scrollIntoView({ block: 'nearest' });
	}

	close(focusChip = true): void {
		if (!this.isOpen) return;
		open = undefined;
		this.element.hidden = true;
		this.element.replaceChildren();
		this.chip.ariaExpanded = 'false';
		if (focusChip) this.chip.focus();
	}
}
