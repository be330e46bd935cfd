/** A widget that shows a piece of the client's own page, by its name: a popup in a menu, or an item of the status bar. */

import { _ } from '../../core/translate';
import type { CommandStatus } from '../../map/handler/StateChanges';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { widget } from '../jsdialog/builder/widgetTable';
import { Tooltip } from '../tooltips/Tooltip';
import { htmlPopups } from './htmlPopups';

/**
 * What `htmlContent` gets. The fields below the name are for single kinds of content and are
 * passed on to popups as they are.
 */
export interface HtmlContentJSON extends WidgetJSON {
	htmlId?: string;
	/** Closes the menu around it. */
	closeCallback?: () => void;
	/** For the list of users on a slide. */
	viewIds?: number[];
	/**
	 * These two together choose one of three looks in `permissionBadge`; other items ignore them.
	 */
	isReadOnlyMode?: boolean;
	canUserWrite?: boolean;
}

interface StatusbarItem {
	/** Of the element. Items without one have a look of their own. */
	id?: string;
	/**
	 * The tooltip. An empty text means that `badge` attaches none.
	 */
	vexatip: string;
	/** In the list of what the status bar can show. */
	configLabel?: string;
	/** A press on it sends this. */
	command?: string;
}

/**
 * A Map and not a plain object, so that a name such as "__proto__" finds nothing. The keys are the
 * `htmlId` of descriptions, while `id` becomes the id of the element. Labels are translated when
 * the module is loaded.
 */
const statusbarItems = new Map<string, StatusbarItem>([
	['permissionmode', { vexatip: _('Permission Mode'), configLabel: _('Permission Mode') }],
	[
		'statepagenumber',
		{
			id: 'StatePageNumber',
			vexatip: _('Number of Pages'),
			configLabel: _('Page Number'),
			command: '.vyx:GotoPage',
		},
	],
	['statewordcount', { id: 'StateWordCount', vexatip: _('Word Counter'), configLabel: _('Word Count') }],
	['showcomments', { id: 'ShowComments', vexatip: _('Show Comments'), configLabel: _('Comments') }],
	[
		'statusdocpos',
		{
			id: 'StatusDocPos',
			vexatip: _('Number of Sheets'),
			configLabel: _('Sheet Number'),
			command: '.vyx:JumpToTable',
		},
	],
	['insertmode', { id: 'InsertMode', vexatip: _('Entering text mode'), configLabel: _('Insert Mode') }],
	[
		'statusselectionmode',
		{ id: 'StatusSelectionMode', vexatip: _('Selection Mode'), configLabel: _('Selection Mode') },
	],
	[
		'rowcolselcount',
		{ id: 'RowColSelCount', vexatip: _('Selected range of cells'), configLabel: _('Selected Cells') },
	],
	[
		'statetablecell',
		{ id: 'StateTableCell', vexatip: _('Choice of functions'), configLabel: _('Functions') },
	],
	[
		'slidestatus',
		{
			id: 'SlideStatus',
			vexatip: _('Number of Slides'),
			configLabel: _('Slide Number'),
			command: '.vyx:GotoPage',
		},
	],
	[
		'pagestatus',
		{
			id: 'PageStatus',
			vexatip: _('Number of Pages'),
			configLabel: _('Page Number'),
			command: '.vyx:GotoPage',
		},
	],
	['documentstatus', { id: 'DocumentStatus', vexatip: _('Your changes have been saved') }],
	['selectiontext', { id: 'SelectionText', vexatip: _('Selection'), configLabel: _('Selection') }],
	['layoutstatus', { id: 'LayoutStatus', vexatip: _('Slide Layout'), configLabel: _('Slide Layout') }],
	['objectposition', { id: 'ObjectPosition', vexatip: _('Object Position'), configLabel: _('Position') }],
	['objectsize', { id: 'ObjectSize', vexatip: _('Object Size'), configLabel: _('Size') }],
	['signaturestatus', { id: 'SignatureStatus', vexatip: _('Signatures') }],
	['shapesize', { id: 'ShapeSize', vexatip: _('Shape Size'), configLabel: _('Shape Size') }],
]);

/**
 * Null for unknown names and for items without such a label, as 'documentstatus' and
 * 'signaturestatus' are.
 */
export function getStatusbarItemConfigLabel(id: string): string | null {
	return statusbarItems.get(id)?.configLabel ?? null;
}

/**
 * Builds the content for `htmlId` by way of `getElementsFromId` and puts it into `parent`. An
 * unknown name leaves `parent` empty and is no error.
 */
export function htmlContent(parent: HTMLElement, data: HtmlContentJSON, builder: JSDialogBuilder): boolean {
	// The same parent may be filled again when the state changes; without this the items would
	// pile up.
	parent.replaceChildren();
	const content = getElementsFromId(data.htmlId ?? '', data, builder);
	if (content) parent.append(content);
	// A missing `enabled` counts as enabled. The attribute is set on whatever element came back, a
	// `div` as well as a button.
	if (data.enabled === false) content?.setAttribute('disabled', 'true');
	return false;
}

function getElementsFromId(
	htmlId: string,
	data: HtmlContentJSON,
	builder: JSDialogBuilder,
): HTMLElement | undefined {
	// Items of the status bar come first, so a popup registered under one of their names would not
	// be reached. Two of them need more than their text and have functions of their own.
	const item = statusbarItems.get(htmlId);
	if (!item) return htmlPopups.get(htmlId)?.(data);
	if (htmlId === 'permissionmode') return permissionBadge(item, data, builder);
	if (htmlId === 'documentstatus') return documentStatus(item, data, builder);
	return badge(item, data.text, builder);
}

/**
 * The common form of all items. The default for `text` matters, since descriptions may come
 * without one.
 */
function badge({ id, vexatip, command }: StatusbarItem, text = '', builder: JSDialogBuilder): HTMLElement {
	const { map, signal } = builder;
	// A real button can be reached and pressed by keyboard; an item that merely shows something
	// stays a `div`.
	const element = document.createElement(command ? 'button' : 'div');
	if (id) element.id = id;
	element.className = 'jsdialog ui-badge';
	element.textContent = text;
	if (vexatip) addTooltip(element, vexatip, map);
	if (command) {
		element.classList.add('vyxbutton');
		// `ariaDisabled` is the string "true" or null, so a disabled button swallows the click
		// here. The browser would not do it, as the `disabled` attribute isn't used for this.
		element.addEventListener('click', () => element.ariaDisabled || map.sendVyxCommand(command));
		builder._preventDocumentLosingFocusOnClick(element);
		// A button that is disabled as such would take the keyboard from the document, and keep it from everybody.
		const follow = ({ isEnabled }: CommandStatus) => {
			element.ariaDisabled = isEnabled ? null : 'true';
		};
		// Keeps the button in step with its command. "Number of Pages", for instance, follows
		// `.vyx:GotoPage` and sends the same command.
		map.stateChangeHandler.follow(command, follow, signal);
	}
	return element;
}

function addTooltip(element: HTMLElement, text: string, map: JSDialogBuilder['map']): void {
	element.dataset.vexatip = text;
	Tooltip.attachEventListener(element, map);
}

/**
 * Read-only without the right to write reads "Read-only"; read-only with it is passing and gives a
 * hidden, empty badge; everything else, a missing `isReadOnlyMode` included, reads "Edit mode".
 */
function permissionBadge(
	item: StatusbarItem,
	{ isReadOnlyMode, canUserWrite }: HtmlContentJSON,
	builder: JSDialogBuilder,
): HTMLElement {
	// Whoever only reads for now finds the way to writing elsewhere.
	const isTransient = isReadOnlyMode === true && canUserWrite === true;
	const text = isTransient ? '' : isReadOnlyMode ? _('Read-only') : _('Edit mode');
	// Spreads the item into a new object, because the one in `statusbarItems` is shared and must
	// keep its tooltip for the next time.
	const element = badge({ ...item, vexatip: isTransient ? '' : item.vexatip }, text, builder);
	// The element is still returned, so that its class tells which mode it is.
	element.hidden = isTransient;
	element.classList.add(
		isTransient
			? 'status-readonly-transient-mode'
			: isReadOnlyMode
				? 'status-readonly-mode'
				: 'status-edit-mode',
	);
	return element;
}

/** The status bar writes the time into the empty element. */
function documentStatus(
	item: StatusbarItem,
	{ text }: HtmlContentJSON,
	builder: JSDialogBuilder,
): HTMLElement {
	// "SAVING" shows a text and "SAVED" gets the element for the time. Any other state leaves the
	// badge empty, and its raw text is never shown.
	const element = badge(item, text === 'SAVING' ? _('Saving...') : '', builder);
	if (text === 'SAVED') {
		const lastSaved = document.createElement('span');
		lastSaved.id = 'last-saved';
		// The inner element carries a tooltip of its own: the sentence of the item with a full
		// stop.
		addTooltip(lastSaved, `${item.vexatip}.`, builder.map);
		element.append(lastSaved);
	}
	return element;
}

export const htmlContentWidgets = [widget('htmlcontent', htmlContent)];
