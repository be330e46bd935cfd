/**
 * A named group of controls in the bar. Where the bar has no room for it, the overflow manager folds it: a button
 * stands in its place and opens the same controls in a popup.
 */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { GalleryElement } from '../gallery/notebookbarGallery';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';
import { CloseDropdown } from '../jsdialog/dropdown/openDropdowns';
import { part } from '../jsdialog/layout/frames';
import { menuButton, toolButton } from '../toolButtons/toolButton';
import type { Fold } from './Fold';
import { GalleryFold } from './GalleryFold';
import { GroupFold } from './GroupFold';
import './overflowGroup.css';

/**
 * Builds the frame of a group, an inner part with the content above a bottom part with the
 * caption, and has the builder fill it. It then makes the button for the folded state and hands
 * both to a `Fold`, which does the moving. The overflow manager reaches that only through the
 * three methods put on the group's element. They are set last, so a group that returns early never
 * folds.
 */
export interface OverflowGroupJSON extends WidgetJSON {
	/** The caption. */
	name?: string;
	/** Of the button that takes the group's place. */
	icon?: string;
	/** True: it always stands open. */
	nofold?: boolean;
	/** The dialog that has the rest of what belongs to the group. */
	more?: { command: string; accessibility?: WidgetJSON['accessibility'] };
}

/** What the overflow manager works with. Groups that never fold have none of it. */
export interface OverflowGroupElement extends HTMLElement {
	/**
	 * The manager takes a group for foldable if it has this method, and counts the width of the
	 * others as fixed.
	 */
	foldGroup?(): void;
	/**
	 * Called on each pass for a group that has room, folded or not, so it has to bear being called
	 * again.
	 */
	unfoldGroup?(): void;
	isCollapsed?(): boolean;
}

/**
 * Registered as the widget `overflowgroup`. It builds the children itself, and returns false on
 * each path.
 */
export function OverflowGroup(
	parentContainer: HTMLElement,
	data: OverflowGroupJSON,
	builder: JSDialogBuilder,
): boolean {
	const { cssClass } = builder.options;
	const { name, children = [] } = data;
	const classes = `${cssClass} ui-overflow-group ${data.nofold ? 'nofold' : ''}`;
	const group: OverflowGroupElement = builder._createIdentifiable('div', classes, parentContainer, data);
	// Ids derive from the group's: `font` gives `font-content` and `font-bottom`.
	const groupPart = (tag: 'div' | 'span', role: string, holder: HTMLElement) => {
		const element = part(tag, `${cssClass} ui-overflow-group-${role}`, holder);
		element.id = `${group.id}-${role}`;
		return element;
	};
	const inner = groupPart('div', 'inner', group);
	inner.role = 'group';
	const content = groupPart('div', 'content', inner);
	content.classList.add(data.vertical ? 'vertical' : 'horizontal');
	const bottom = groupPart('div', 'bottom', group);
	const caption = groupPart('span', 'label', bottom);
	if (name) inner.ariaLabel = caption.textContent = name;

	if (children.length) builder.build(content, children);
	else app.console.error('OverflowGroup: no content provided');
	// Lends the folded button its icon, and its text where the group has no name.
	const first = firstToolItem(children);
	if (!first) app.console.warn('OverflowGroup: First toolitem inside overflow group not found');
	const menu = placeholderMenu(group.id);
	builder._menus.set(group.id, menu as WidgetJSON[]);
	if (data.nofold === true) return false;

	// Also the key under which the popup is closed, below and by the "more" button.
	const id = `overflow-button-${group.id}`;
	const described = {
		id,
		type: 'menubutton',
		class: 'ui-overflow-group-button big',
		command: id,
		text: name || first?.text || '',
		noLabel: !name,
		icon: data.icon ?? iconOf(first),
		menu,
	};
	// Three outcomes: undefined for an ordinary group, an element for a gallery, and null for a
	// gallery that was described but not found in what was built. Only null is an error.
	const isGallery = children.length === 1 && children[0].type === 'iconviewlist';
	const gallery = isGallery ? content.querySelector<GalleryElement>('.ui-iconview-root') : undefined;
	if (gallery === null) {
		app.console.error(`OverflowGroup: gallery missing in "${group.id}"`);
		return false;
	}
	let fold: Fold;
	if (gallery) {
		const button = toolButton(inner, described, builder, { hasDropdownArrow: true });
		fold = new GalleryFold(group, content, bottom, button, gallery);
	} else {
		fold = new GroupFold(group, content, bottom, menuButton(inner, described, builder));
		// The popup is closed before the command runs.
		if (data.more) addMoreButton(group, bottom, data.more.command, () => CloseDropdown(id), builder);
	}
	group.foldGroup = () => fold.fold();
	group.unfoldGroup = () => fold.unfold();
	group.isCollapsed = () => fold.isFolded;
	// An update that replaces the group takes the popup in it off the page.
	builder.signal.addEventListener('abort', () => CloseDropdown(id));
	return false;
}

function firstToolItem(children: WidgetJSON[]): WidgetJSON | undefined {
	for (const child of children) {
		// The pattern isn't anchored, so `bigcustomtoolitem` and `iconviewlist` match, too. Other
		// children are searched depth first: in the Home tab's font group, the way leads through
		// container and toolbox to `home-bold`.
		const isTool = /toolitem|colorlistbox|menubutton|checkbox|iconview/.test(child.type);
		const found = isTool ? child : firstToolItem(child.children ?? []);
		if (found) return found;
	}
	return undefined;
}

function iconOf(item?: WidgetJSON): string {
	if (!item) return 'lc_menuoverflow.svg';
	// Without a ":" the whole id stands in for the menu: `home-borders:BorderStyleMenu` gives
	// `BorderStyleMenu`, `bold` gives `bold`. An icon of the item's own comes first, then its
	// command, then this.
	const [id, menu = id] = item.id?.split(':') ?? [''];
	return item.icon ?? QFUtil.getIconNameOfCommand(item.command ?? menu);
}

/** A popup opens with something that can have the focus; the group's controls then take its place. */
function placeholderMenu(groupId: string): DropdownEntry[] {
	const button = { id: 'dummy-overflow-button-required-for-focus', type: 'pushbutton', text: 'X' };
	const content = { id: `overflow-group-placeholder-${groupId}`, type: 'toolbox', children: [button] };
	return [{ type: 'json', content }, { type: 'separator' }];
}

function addMoreButton(
	{ id }: HTMLElement,
	bottom: HTMLElement,
	command: string,
	closePopup: () => void,
	builder: JSDialogBuilder,
): void {
	const { map } = builder;
	// The caption is all that `bottom` holds so far, so this has to run before the button is
	// added. The replacement is a function because a "$" in a caption would have a special meaning
	// in a string.
	const label = _('More Options for {1}').replace('{1}', () => bottom.textContent.trim() || id);
	const holder = part('div', 'ui-expander-icon-right jsdialog sidebar', bottom);
	const more = part('div', 'vyxtoolbutton ui-overflow-group-more', holder);
	more.id = `${id}-more`;
	// Scripts can focus it, but the Tab key passes it by; the button inside is the control.
	more.tabIndex = -1;
	more.dataset.vexatip = label;
	const button = part('button', 'ui-content vyxbutton', more);
	button.type = 'button';
	button.id = `${id}-more-button`;
	button.ariaLabel = label;
	button.ariaHasPopup = 'dialog';
	const image = part('img', '', button);
	// Empty, as the button has its label already and the image would only repeat it.
	image.alt = '';
	QFUtil.setImage(image, 'lc_overflow-morebutton.svg', map);
	builder._preventDocumentLosingFocusOnClick(more);
	more.addEventListener('click', (event) => {
		event.stopPropagation();
		event.preventDefault();
		closePopup();
		// Commands with this prefix go to the engine, others to the client's own dispatcher.
		if (command.startsWith('.vyx:')) map.sendVyxCommand(command);
		else app.dispatcher.dispatch(command);
	});
}
