/** Where letters or an object lead. It takes only addresses that can be opened without harm. */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { readAddress } from '../text/fields/links';
import { Translator } from '../translation/Translator';
import type { View } from '../View';
import { cancel, type DialogContent, DialogWindow, dialogWith, ok } from './DialogWindow';

const EXAMPLE = 'https://example.org';

export abstract class LinkDialog<Viewed extends View> extends DialogWindow<Viewed> {
	protected address = '';

	/** What stands above the address, with its label. */
	protected abstract firstRow(): { label: string; widget: WidgetJSON };

	/** Without an address, nothing leads anywhere any more. */
	protected abstract apply(link: string | undefined): void;

	protected override describe(): DialogContent {
		const { label, widget } = this.firstRow();
		const rows = [
			{ label, widget },
			{ label: '~Link:', widget: this.addressField() },
		].flatMap(({ label, widget }, top): WidgetJSON[] => [
			{ type: 'fixedtext', id: `${widget.id}-label`, text: label, labelFor: widget.id, left: 0, top },
			fieldAt(widget, top),
		]);
		return {
			...dialogWith([cancel, ok], 'HyperlinkDialog', 'Hyperlink', [
				{ type: 'grid', id: 'link', children: rows },
				this.hint(false),
			]),
			init_focus_id: widget.enabled === false || this.address === '' ? 'address' : widget.id,
		};
	}

	protected updateAddress(): void {
		this.update(fieldAt(this.addressField(), 1));
	}

	private addressField(): WidgetJSON {
		return { type: 'edit', id: 'address', text: this.address, enabled: this.takesAddress };
	}

	/** Something else has been chosen otherwise. */
	protected get takesAddress(): boolean {
		return true;
	}

	private hint(visible: boolean): WidgetJSON {
		const text = Translator.say(this.view.language, 'Enter a web address, such as %1.', EXAMPLE);
		return { type: 'fixedtext', id: 'hint', text, visible };
	}

	/** Where the chosen things are to lead; nothing where the address is none. */
	protected get link(): string | undefined {
		return readAddress(this.address);
	}

	/** It stays open while the address is none. */
	override take(event: WidgetEvent): void {
		if (event.id !== 'ok' || this.link !== undefined || !this.address.trim()) {
			super.take(event);
			return;
		}
		this.update(this.hint(true));
		// Whoever has answered is back in the document by now.
		this.order({ control_id: 'address', action_type: 'grab_focus' });
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		if (id === 'address' && cmd === 'change') this.address = data;
		else if (id === 'ok') this.apply(this.link);
	}
}

function fieldAt(widget: WidgetJSON, top: number): WidgetJSON {
	return { ...widget, labelledBy: `${widget.id}-label`, left: 1, top };
}
