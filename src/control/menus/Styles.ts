/** Names for numbers and words of the engine; `K.Styles`. */

import { _ } from '../../core/translate';

export interface SlideLayout {
	/** As layout commands name it. */
	id: number;
	/**
	 * The untranslated name, which is also the key for the translation.
	 */
	text: string;
	translatedName: string;
}

/**
 * Translates once, as the module loads, so a later change of language doesn't reach these names.
 */
const layout = (id: number, text: string): SlideLayout => ({ id, text, translatedName: _(text) });

/**
 * Keyed by the words "true" and "false", so a state that comes as text can be looked up directly.
 */
const insertMode: Record<string, string> = { true: _('Insert'), false: _('Overwrite') };

/**
 * Layouts have to be found by their id, not their position: id 3 stands at index 2. The selection
 * modes have no ids, so their order is what identifies them.
 */
export const Styles = {
	slidraLayout: [
		layout(0, 'Title Slide'),
		layout(1, 'Title, Content'),
		layout(3, 'Title and 2 Content'),
		layout(19, 'Title Only'),
		layout(20, 'Blank Slide'),
		layout(32, 'Centered Text'),
		layout(12, 'Title, Content and 2 Content'),
		layout(15, 'Title, 2 Content and Content'),
		layout(16, 'Title, 2 Content over Content'),
		layout(14, 'Title, Content over Content'),
		layout(18, 'Title, 4 Content'),
		layout(34, 'Title, 6 Content'),
		layout(27, 'Vertical Title, Text, Chart'),
		layout(28, 'Vertical Title, Vertical Text'),
		layout(29, 'Title, Vertical Text'),
		layout(30, 'Title, Vertical Text, Clipart'),
	],
	insertMode,
	selectionMode: [
		_('Standard selection'),
		_('Extending selection'),
		_('Adding selection'),
		_('Block selection'),
	],
};
