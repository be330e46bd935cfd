/** The buttons of the toolbar under the classic menus, for each type of document. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import { elementIdOf, type WidgetJSON } from '../../protocol/dialogs/widgets';
import type { DocumentType } from '../../protocol/session';
import { commandOf } from '../jsdialog/dropdown/DropdownEntry';
import { describeHostButton } from '../toolButtons/hostTools';

/** A command without its ".vyx:", "-" for a line, or a button that needs more words. */
type Item = string | WidgetJSON;

/**
 * The lists up to itemsOf are shared by the types of document. They hold raw items, which
 * describe() turns into new objects, so the lists themselves stay as they are.
 */
const editing: Item[] = ['Undo', 'Redo', '-'];
const font: Item[] = [
	'Bold',
	'Italic',
	'Underline',
	'Strikeout',
	{ id: 'fontcolor:ColorPickerMenu', type: 'toolitem', command: '.vyx:Color' },
	'-',
];
const paragraph: Item[] = [
	...['LeftPara', 'CenterPara', 'RightPara', 'JustifyPara', '-'],
	...['DefaultBullet', 'DefaultNumbering', '-'],
];
/**
 * toolbarItems finds this button by comparing with this very object, so the lists must hold it
 * itself and not a copy. Its command differs from its id.
 */
const picture = {
	...action('menugraphic', _('Insert Image'), 'localgraphic'),
	icon: 'lc_insertgraphic.svg',
};

const itemsOf: Record<DocumentType, Item[]> = {
	text: [
		...editing,
		...['FormatPaintbrush', 'ResetAttributes', '-'],
		...font,
		...paragraph,
		...['DecrementIndent', 'IncrementIndent', '-'],
		{ id: 'menuinserttable:InsertTableMenu', type: 'menubutton', command: '.vyx:InsertTable' },
		picture,
		...['InsertAnnotation', '-', 'SearchDialog'],
	],
	spreadsheet: [
		...editing,
		...font,
		...['AlignLeft', 'AlignHorizontalCenter', 'AlignRight', 'WrapText', 'ToggleMergeCells', '-'],
		{ id: 'menuborders:BorderStyleMenu', type: 'menubutton', text: _('Borders') },
		{ id: 'menuautosum:AutoSumMenu', type: 'menubutton', command: '.vyx:AutoSum' },
		'-',
		picture,
	],
	presentation: [...editing, ...font, ...paragraph, picture],
	drawing: [...editing, ...font, ...paragraph, picture],
};

/** The letters that lead to the buttons, by their ids. The ribbon's first tab has the same. */
const letters: Record<string, string> = {
	save: 'S',
	print: 'P',
	undo: 'ZZ',
	redo: 'O',
	formatpaintbrush: 'FP',
	resetattributes: 'E',
	bold: '1',
	italic: '2',
	underline: '3',
	strikeout: '4',
	leftpara: 'AL',
	centerpara: 'AC',
	rightpara: 'AR',
	justifypara: 'AJ',
	alignleft: 'AL',
	alignhorizontalcenter: 'AC',
	alignright: 'AR',
	wraptext: 'W',
	togglemergecells: 'Q',
	defaultbullet: 'U',
	defaultnumbering: 'N',
	decrementindent: 'AO',
	incrementindent: 'AI',
	menugraphic: 'IG',
	insertannotation: 'C',
	searchdialog: 'FD',
};

/** People go on in what these open. */
const lettersOfMenus: Record<string, string> = {
	fontcolor: 'FC',
	menuinserttable: 'IT',
	menuborders: 'BO',
	menuautosum: 'H',
};

/**
 * Puts the list together in steps: file buttons, then those of the document type, then what the
 * host adds. The whole is made anew at each call, from the options and the mode of that moment.
 */
export function toolbarItems(map: DocumentView): WidgetJSON[] {
	const { HideSaveOption, HidePrintOption, DisableInsertLocalImage, EnableInsertRemoteImage } = map.wopi;
	const print = HidePrintOption ? [] : [action('print', _('Print'))];
	// Nothing else is for readers.
	if (map.isReadOnlyMode()) return print.map(withLetters);
	// The type after the spread replaces the one that action() gave.
	const file = [...(HideSaveOption ? [] : [{ ...action('save', _('Save')), type: 'savebutton' }]), ...print];
	// The line follows only where there is a file button, or the toolbar would begin with a line.
	// The picture goes only when local images are disabled and remote ones aren't enabled; either
	// way of inserting keeps it. Positions are counted after this filter: with save and print
	// shown, the first line is toolbar-break2 and the one after Redo toolbar-break5.
	const items = [...file, ...(file.length ? ['-'] : []), ...itemsOf[map.getDocType()!]]
		.filter((item) => item !== picture || !DisableInsertLocalImage || EnableInsertRemoteImage)
		.map((item, position) => describe(item, position, map.getDocType()!));
	for (const button of map.uiManager.customButtons) {
		// Only an explicit false keeps a button off tablets; one that says nothing is shown.
		if (button.tablet === false && window.mode.isTablet()) continue;
		const { insertBefore = 'save' } = button;
		const at = items.findIndex(({ id = '' }) => elementIdOf(id) === insertBefore);
		// An unknown neighbour gives -1, which becomes 0, the front of the toolbar. The neighbour
		// is searched for again for each button, since earlier ones have moved it. These buttons
		// come after describe(), so they get no letters from the tables here.
		items.splice(Math.max(0, at), 0, describeHostButton(button));
	}
	return items;
}

function action(id: string, text: string, command = id): WidgetJSON {
	return { id, type: 'customtoolitem', command, text, noLabel: true };
}

/**
 * The item must have an id. Menus are looked up first, and for them focusBack is false, as the
 * focus has to stay in what opens: fontcolor gets FC and false, bold gets 1 and true. An id in
 * neither table has an undefined combination.
 */
function withLetters(item: WidgetJSON): WidgetJSON {
	const id = elementIdOf(item.id!);
	const isMenu = Object.hasOwn(lettersOfMenus, id);
	const combination = isMenu ? lettersOfMenus[id] : letters[id];
	return { ...item, accessibility: { combination, focusBack: !isMenu } };
}

function describe(item: Item, position: number, docType: DocumentType): WidgetJSON {
	if (item === '-') return { id: `toolbar-break${position}`, type: 'separator', orientation: 'vertical' };
	// "Bold" becomes a toolitem with the id "bold", the key under which its letter is found.
	const data: WidgetJSON =
		typeof item === 'string' ? { id: item.toLowerCase(), type: 'toolitem', command: commandOf(item) } : item;
	// An item without a text is named after its command, so one without a command, as the borders,
	// must bring its own text.
	return withLetters({ ...data, text: data.text ?? _VYX(data.command!, docType), noLabel: true });
}
