/** What stands beside the document: one deck of panels at a time. On phones it is a panel with levels. */

import type { WidgetJSON } from '../../../src/protocol/dialogs/widgets';
import { WindowId } from '../../../src/protocol/dialogs/windows';
import type { View } from '../../View';
import { type DialogContent, DialogWindow } from '../DialogWindow';

export abstract class SidebarDeck<Viewed extends View = View> extends DialogWindow<Viewed> {
	override readonly id = WindowId.Sidebar;
	protected override readonly jsontype = 'sidebar';
	protected abstract readonly name: string;
	protected abstract readonly title: string;
	/** The fields that follow the caret, as the page has them. */
	private readonly shown = new Map<string | undefined, string>();

	protected abstract panels(): WidgetJSON[];

	/** How the fields are now that say something of the document. */
	protected followers(): WidgetJSON[] {
		return [];
	}

	protected override describe(): DialogContent {
		for (const field of this.followers()) this.shown.set(field.id, JSON.stringify(field));
		const deck = { type: 'deck', id: this.name, text: this.title, children: this.panels() };
		return { type: 'container', text: this.title, visible: true, children: [deck] };
	}

	override onDocumentChange(): void {
		for (const field of this.followers()) {
			const description = JSON.stringify(field);
			if (this.shown.get(field.id) === description) continue;
			this.shown.set(field.id, description);
			this.update(field);
		}
	}
}

export function panel(name: string, text: string, children: WidgetJSON[]): WidgetJSON {
	return { type: 'panel', id: name, name, text, expanded: true, children };
}

/** Of a field, in a grid with the labels before the fields. */
export const place = (id: string, top: number) => ({
	id,
	labelledBy: `${id}-label`,
	hexpand: true,
	left: 1,
	top,
});

export function withLabels(fields: WidgetJSON[], labels: string[]): WidgetJSON[] {
	return fields.flatMap((field, top) => {
		const { id, type: labelForType } = field;
		const text = labels[top];
		return [{ type: 'fixedtext', id: `${id}-label`, text, labelFor: id, labelForType, left: 0, top }, field];
	});
}
