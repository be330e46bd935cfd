/**
 * A dialog of fields that work at once, each as one step for Undo. It stays open while people go on elsewhere in the
 * text, and shows what is there.
 */

import type { WidgetJSON } from '../../src/protocol/dialogs/widgets';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import type { TextView } from '../text/TextView';
import type { View } from '../View';
import { type Answer, close, type DialogContent, DialogWindow, dialogWith } from './DialogWindow';
import { ownUnit } from './ownUnit';

export interface Field {
	label: string;
	widget: WidgetJSON;
	/** What was written in it, or the place in its list. */
	set(value: number): unknown;
	/** Of a field for text. */
	write?(text: string): void;
}

export function words(label: string, text = '', write: Field['write']): Field {
	return { label, widget: { type: 'edit', text }, set() {}, write };
}

/** One of several; `chosen` is its place. */
export function choice(label: string, entries: string[], chosen: number, choose: Field['set']): Field {
	return {
		label,
		widget: { type: 'listbox', entries, selectedEntries: [String(chosen)] },
		set: (place) => place in entries && choose(place),
	};
}

const LONGEST = 500;

const steps = { pt: 1, cm: 0.25, inch: 0.1 };

export function length(
	label: string,
	unit: keyof typeof steps,
	value: number,
	set: Field['set'],
	least = 0,
): Field {
	const step = steps[unit];
	return {
		label,
		widget: { type: 'metricfield', value, unit, min: least, max: LONGEST, step },
		set: (length) => set(Math.min(LONGEST, Math.max(least, length))),
	};
}

/** In the person's own unit; `value`, `set` and `least` go by what has `perInch` to the inch. */
export function distance(
	view: View,
	perInch: number,
	label: string,
	value: number,
	set: Field['set'],
	least = 0,
): Field {
	const { unit, toShown, fromShown } = ownUnit(view, perInch);
	return length(label, unit, toShown(value), (shown) => set(fromShown(shown)), toShown(least));
}

export function degrees(label: string, value: number, set: Field['set']): Field {
	return { label, widget: { type: 'metricfield', value, unit: 'degree', min: 0, max: 360, step: 5 }, set };
}

export abstract class FormDialog<Viewed extends View = TextView> extends DialogWindow<Viewed> {
	/** As the page shows them. */
	private shown: string[] = [];

	protected abstract readonly name: string;
	protected abstract readonly title: string;
	protected readonly answers: Answer[] = [{ ...close, has_default: true }];
	/** As they are now. */
	protected abstract fields(): Field[];

	protected override describe(): DialogContent {
		const fields = this.fields();
		this.shown = fields.map(({ widget }) => JSON.stringify(widget));
		const rows = fields.flatMap((field, top): WidgetJSON[] => [
			{
				type: 'fixedtext',
				id: `label-${top}`,
				text: `${field.label}:`,
				labelFor: `field-${top}`,
				left: 0,
				top,
			},
			widgetAt(field, top),
		]);
		const grid = { type: 'grid', id: 'fields', children: rows };
		return dialogWith(this.answers, this.name, this.title, [grid]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		const field = this.fields()[Number(id.replace('field-', ''))];
		if (cmd === 'change') field?.write?.(data);
		const value = Number.parseFloat(data);
		if (field && (cmd === 'selected' || cmd === 'value') && Number.isFinite(value)) field.set(value);
	}

	override onDocumentChange(): void {
		for (const [top, field] of this.fields().entries()) {
			const now = JSON.stringify(field.widget);
			if (now !== this.shown[top]) this.update(widgetAt(field, top));
			this.shown[top] = now;
		}
	}
}

function widgetAt({ widget }: Field, top: number): WidgetJSON {
	return { ...widget, id: `field-${top}`, labelledBy: `label-${top}`, left: 1, top };
}
