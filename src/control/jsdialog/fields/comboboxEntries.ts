/** The list behind a combobox, as its description gives it and as its dropdown wants it. */

import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { DropdownEntry } from '../dropdown/DropdownEntry';

export interface ComboboxJSON extends WidgetJSON {
	/** Places below which the list has a line. */
	separators?: (number | string)[];
	/** Places that the box may show, and doesn't offer. */
	hiddenEntries?: (number | string)[];
	/** The entries up to the last separator are pictures; with `customEntryRenderer` the chosen one is too. */
	renderSelectedEntry?: boolean;
	/** The pictures are as wide as the box. */
	wholeWidthPreview?: boolean;
	/** On unless it is false. */
	entrycompletion?: boolean;
	entrycompletionmatchcase?: boolean;
	/** Letters aren't reported, only the whole text with Enter. */
	changeOnEnterOnly?: boolean;
	/** The document gets the focus then. */
	focusMapOnEnter?: boolean;
	/** Opens a picker of the system in the place of the list. Set by the client. */
	pickWithSystemControl?: () => void;
}

export interface ComboboxEntry extends DropdownEntry {
	text: string;
	selected: boolean;
	isPicture: boolean;
}

/** The place of the chosen entry; -1 is none. */
export function selectedPosition({ selectedCount, selectedEntries = [] }: ComboboxJSON): number {
	const position = Number.parseInt(String(selectedEntries[0]), 10);
	return Number(selectedCount) > 0 && position >= 0 ? position : -1;
}

export function readEntries(data: ComboboxJSON): ComboboxEntry[] {
	const { entries = [], customEntryRenderer = false, renderSelectedEntry, wholeWidthPreview } = data;
	const selected = selectedPosition(data);
	const separators = (data.separators ?? []).map(Number);
	const hidden = new Set(data.hiddenEntries?.map(Number));
	// The last that is named, which needn't be the lowest.
	const lastPreview = separators.at(-1) ?? Infinity;
	return entries.map((entry, position) => {
		const isPreview = renderSelectedEntry === true && position <= lastPreview;
		const text = String(entry);
		return {
			text,
			selected: position === selected,
			hidden: hidden.has(position),
			isPicture: renderSelectedEntry ? isPreview : customEntryRenderer,
			separatorAfter: separators.includes(position),
			...(isPreview && {
				hint: text,
				class: `ui-combobox-lineend ${wholeWidthPreview ? 'ui-combobox-lineend-whole' : ''}`,
			}),
		};
	});
}

/** The first entry that goes on where the typed text ends. */
export function findCompletion(
	entries: ComboboxEntry[],
	typed: string,
	matchCase = false,
): string | undefined {
	const fold = (text: string) => (matchCase ? text : text.toLowerCase());
	const start = fold(typed);
	// Who has written a whole entry means that one: 8 isn't 80, nor Arial its narrow sister.
	if (!start || entries.some(({ text }) => fold(text) === start)) return undefined;
	return entries.find(({ text }) => text.length > typed.length && fold(text).startsWith(start))?.text;
}
