/** What the status bar says in each type of document. */

import { _ } from '../../core/translate';
import type { DocumentType } from '../../protocol/session';
import type { StatusItem } from '../jsdialog/layout/scrollableBars';
import { Styles } from '../menus/Styles';

export interface StatusItemJSON extends StatusItem {
	/** Of the engine, without its prefix. What the client itself says has none. */
	state?: string;
	/** What people read, where the state is a value. */
	textOf?: (state: string) => string;
}

const language: StatusItemJSON = {
	id: 'languagestatus',
	state: 'LanguageStatus',
	textOf: (state) => _(state.split(';')[0]),
	dataPriority: 3,
};

const writing: StatusItemJSON[] = [
	{
		id: 'insertmode',
		state: 'InsertMode',
		textOf: (state) => Styles.insertMode[state] ?? '',
		dataPriority: 5,
	},
	{
		id: 'statusselectionmode',
		state: 'SelectionMode',
		textOf: (state) => Styles.selectionMode[Number(state)] ?? '',
		dataPriority: 6,
	},
];

/** Of the selected drawing objects, or of a part of a chart. */
const objects: StatusItemJSON[] = [
	{ id: 'selectiontext', dataPriority: 4 },
	{ id: 'objectposition', dataPriority: 4 },
	{ id: 'objectsize', dataPriority: 4 },
];

const signatures: StatusItemJSON = { id: 'signaturestatus', state: 'SignatureStatus', dataPriority: 2 };

/** In their order on the page. Where it is narrow, those with the largest priorities go first. */
export const statusItems: Record<DocumentType, StatusItemJSON[]> = {
	text: [
		{ id: 'statepagenumber', state: 'StatePageNumber' },
		{ id: 'statewordcount', state: 'StateWordCount', dataPriority: 4 },
		language,
		...writing,
		...objects,
		signatures,
	],
	spreadsheet: [
		{ id: 'statusdocpos', state: 'StatusDocPos' },
		{ id: 'rowcolselcount', state: 'RowColSelCount', dataPriority: 4 },
		{ id: 'statetablecell', state: 'StateTableCell', dataPriority: 2 },
		language,
		...writing,
		...objects,
		signatures,
	],
	presentation: [
		{ id: 'slidestatus', state: 'SlideStatus' },
		{ id: 'layoutstatus', state: 'LayoutStatus', dataPriority: 4 },
		language,
		...objects,
		signatures,
	],
	drawing: [{ id: 'pagestatus', state: 'PageStatus' }, language, ...objects, signatures],
};
