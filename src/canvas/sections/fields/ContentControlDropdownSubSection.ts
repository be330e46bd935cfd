/** The marker at the right edge of a content control: it opens the control's list, or its calendar. */

import { app } from '../../../core/app';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { type ContentControl, contentControlEvent } from '../../../protocol/fields';
import { ChoiceButton } from './ChoiceButton';
import type { ContentControlSection } from './ContentControlSection';

export class ContentControlDropdownSubSection extends ChoiceButton {
	declare sectionProperties: { json: ContentControl; parent: ContentControlSection; datePicker: boolean };

	constructor(name: string, documentPosition: SimplePoint, visible: boolean, width: number, height: number) {
		super(name, width, height, documentPosition, visible);
	}

	/**
	 * A date field has no list to show, so the press toggles the parent's calendar. The button
	 * goes along because the calendar is anchored to it, and presses on it don't count as presses
	 * elsewhere.
	 */
	override openPopup(): void {
		if (this.sectionProperties.datePicker) this.sectionProperties.parent.toggleCalendar(this.button);
		else super.openPopup();
	}

	protected override entries(): readonly string[] {
		return this.sectionProperties.json.items ?? [];
	}

	/**
	 * A field that names no selected entry counts as having entry 0 chosen.
	 */
	protected override chosen(): number {
		return this.sectionProperties.json.selected ?? 0;
	}

	/**
	 * The index is sent as text, not the entry's words: "Two" in a list of "One" and "Two" goes
	 * out as selected=1. `json` stays as it is here.
	 */
	protected override choose(entry: number): void {
		app.socket.sendMessage(contentControlEvent.write({ type: 'drop-down', selected: String(entry) }));
	}
}
