/** What finds templates among many: a text and their type. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { type TemplateType, templateTypeOf } from '../documentTypes';
import { inlineIcon } from '../icons';
import { publishBuilders } from '../shared';

export type TemplateFilter = TemplateType | 'all';

/**
 * A type other than these four has no label: the switch falls through and the result is
 * `undefined`.
 */
export function typeLabel(type: string): string | undefined {
	switch (type) {
		case 'pennar':
			return _('Document');
		case 'tavlo':
			return _('Spreadsheet');
		case 'slidra':
			return _('Presentation');
		case 'sketo':
			return _('Drawing');
	}
}

export function searchInput(
	query: string,
	placeholder: string,
	onInput: (text: string) => void,
): HTMLElement {
	const field = (
		<input
			type="search"
			class="template-search-input"
			value={query}
			placeholder={placeholder}
			aria-label={placeholder}
			onInput={() => onInput(field.value)}
		/>
	) as HTMLInputElement;
	return (
		<div class="template-search">
			<span class="template-search-icon" aria-hidden="true">
				{inlineIcon('lc_searchdialog.svg')}
			</span>
			{field}
		</div>
	);
}

export function filterChips(active: TemplateFilter, onChange: (filter: TemplateFilter) => void): HTMLElement {
	// The chip for `all` comes first, the others follow in the order of `templateTypeOf`. The
	// handlers name `choose`, which is only defined below; that works because they run on a click,
	// after `filterChips` has returned.
	const chips = (['all', ...Object.values(templateTypeOf)] as const).map((filter) => {
		const chip: HTMLElement = (
			<button type="button" class="template-type-button" onClick={() => choose(chip, filter)}>
				{filter === 'all' ? _('All') : typeLabel(filter)}
			</button>
		);
		mark(chip, filter === active);
		return chip;
	});
	// The marks move on the chips that are already there, and before `onChange`, so whoever is
	// called finds the new state. A click on the active chip calls `onChange` as well.
	const choose = (chosen: HTMLElement, filter: TemplateFilter) => {
		for (const chip of chips) mark(chip, chip === chosen);
		onChange(filter);
	};
	return (
		// biome-ignore lint/a11y/useSemanticElements: it is no part of a form.
		<div class="template-filter-bar" role="group" aria-label={_('Type')}>
			{chips}
		</div>
	);
}

function mark(chip: HTMLElement, isActive: boolean): void {
	// The class is for the eye, the attribute for assistive technology. It takes a text, so an
	// inactive chip says "false".
	chip.classList.toggle('active', isActive);
	chip.ariaPressed = String(isActive);
}

/**
 * Blanks alone don't count as a search: "  " gets the text about the type.
 */
export const noneFound = (searchQuery: string): string =>
	searchQuery.trim() ? _('No templates match your search.') : _('No templates of this type.');

publishBuilders({ typeLabel, searchInput, filterChips });
