/**
 * The bars of a phone. Readers have the menus above the document; who writes has the way back to reading there, undo,
 * and what can be put in, and under the document the usual formats. Who writes in a cell ends that above the document.
 */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { DocumentType } from '../../protocol/session';
import { part } from '../jsdialog/layout/frames';
import { makeToolbarBuilder } from '../toolbars/toolbarBuilder';
import './phoneBars.css';

/**
 * Names without their ".vyx:" prefix, which command() adds; "-" becomes a separator there. The
 * Record type makes the compiler ask for a list for each document type.
 */
const formats: Record<DocumentType, string[]> = {
	text: [
		...['Bold', 'Italic', 'Underline', 'Strikeout', 'Color', '-'],
		...['DefaultBullet', 'DefaultNumbering', '-'],
		...['LeftPara', 'CenterPara', 'RightPara', 'JustifyPara', '-'],
		...['DecrementIndent', 'IncrementIndent'],
	],
	spreadsheet: [
		'Bold',
		'Italic',
		'Underline',
		'Color',
		'-',
		'AlignLeft',
		'AlignHorizontalCenter',
		'AlignRight',
	],
	presentation: ['Bold', 'Italic', 'Underline', 'Color', '-', 'LeftPara', 'CenterPara', 'RightPara'],
	drawing: ['Bold', 'Italic', 'Underline', 'Color'],
};

/**
 * The id is the command unless a fourth argument sets them apart: "closemobile" gets the id
 * "toolbar-mobile-back", while "comment_wizard" is both. These commands carry no ".vyx:" prefix,
 * unlike those of command().
 */
const action = (command: string, text: string, icon: string, id = command): WidgetJSON => ({
	id,
	type: 'customtoolitem',
	command,
	text,
	icon,
	noLabel: true,
});

/**
 * Built once, when the module loads, so the labels are in whatever language the translation has at
 * that moment.
 */
const cellActions = [
	action('cancelformula', _('Cancel'), 'lc_cancel.svg'),
	action('acceptformula', _('Accept'), 'lc_ok.svg'),
];

export class PhoneBars {
	private readonly _start = document.createElement('div');
	private readonly _end = document.createElement('div');
	/**
	 * Unlike the two bars above, this element must already be in the page when the object is made.
	 */
	private readonly _bottom = document.getElementById('toolbar-down')!;

	constructor(private readonly _map: DocumentView) {
		const isSheet = _map.getDocType() === 'spreadsheet';
		this._start.id = 'mobile-top-bar-start';
		this._end.id = 'mobile-top-bar';
		// What the row already holds ends up between the two new bars.
		const row = document.querySelector('.main-nav')!;
		row.prepend(this._start);
		row.append(this._end);
		const builder = makeToolbarBuilder(_map);
		builder.build(this._start, [
			action('closemobile', _('Done'), 'lc_donemobile.svg', 'toolbar-mobile-back'),
			action('mobile_menus', _('Menu'), 'lc_documentmenu.svg', 'toolbar-hamburger'),
		]);
		builder.build(this._end, [
			action('comment_wizard', _('Comments'), 'lc_showannotations.svg'),
			command('Undo', _map),
			command('Redo', _map),
			action('insertion_mobile_wizard', _('Insert'), 'lc_insertmobile.svg'),
			action('mobile_wizard', _('Properties'), 'lc_propertiesmobile.svg'),
			...(isSheet ? cellActions : []),
		]);
		this._bottom.ariaLabel = _('Formats');
		// The document type must be known by now, since it picks the list.
		builder.build(
			part('div', 'phone-formats', this._bottom),
			formats[_map.getDocType()!].map((name) => command(name, _map)),
		);
		// The event only tells of later changes, so the call after it sets the first state.
		app.events.on('updatepermission', () => this._followPermission(), _map.signal);
		this._followPermission();
		if (isSheet)
			app.events.on('TextCursorVisibility', ({ detail }) => this._followCell(detail.visible), _map.signal);
	}

	/**
	 * The flag sets the class rather than flipping it, so hearing the same visibility twice
	 * changes nothing.
	 */
	private _followCell(isWritten: boolean): void {
		for (const bar of [this._start, this._end]) bar.classList.toggle('in-cell', isWritten);
	}

	/**
	 * Asks the map afresh instead of reading the event, which lets the constructor call it too.
	 * The bottom bar goes entirely, but the upper two only change class, as readers need them as
	 * well.
	 */
	private _followPermission(): void {
		const isEditing = this._map.isEditMode();
		this._bottom.hidden = !isEditing;
		for (const bar of [this._start, this._end]) bar.classList.toggle('editing', isEditing);
	}
}

/**
 * "Undo" gives the id "phone-undo" and the command ".vyx:Undo". "Color" alone has a fixed id, and
 * a separator has neither id nor command.
 */
function command(name: string, map: DocumentView): WidgetJSON {
	if (name === '-') return { type: 'separator', orientation: 'vertical' };
	const id = name === 'Color' ? 'phone-color:ColorPickerMenu' : `phone-${name.toLowerCase()}`;
	const text = _VYX(`.vyx:${name}`, map.getDocType());
	return { id, type: 'toolitem', command: `.vyx:${name}`, text, noLabel: true };
}
