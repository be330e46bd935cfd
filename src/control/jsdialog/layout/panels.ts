/** The sidebar's decks, and the panels in them: some fold, others lie over the rest and can be closed. */

import { QFUtil } from '../../../app/QFUtil';
import { _ } from '../../../core/translate';
import { elementIdOf, type WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { widget } from '../builder/widgetTable';
import { expander, part } from './frames';

interface PanelJSON extends WidgetJSON {
	/** The engine's command that closes it: it lies over the others. */
	closeCommand?: string;
	/** A class by which style sheets know it. */
	name?: string;
}

interface DeckJSON extends WidgetJSON {
	headerText?: string;
}

function panel(parent: HTMLElement, data: PanelJSON, builder: JSDialogBuilder): boolean {
	// closeCommand alone decides which kind is built. Both ways return the outer element, so that
	// the name and the hidden class are set in one place.
	const element = data.closeCommand
		? overlayPanel(parent, data, data.closeCommand, builder)
		: foldingPanel(parent, data, builder);
	if (data.name) element.classList.add(data.name);
	if (data.hidden) element.classList.add('hidden');
	return false;
}

function foldingPanel(parent: HTMLElement, data: PanelJSON, builder: JSDialogBuilder): HTMLElement {
	const header = { type: 'fixedtext', text: data.text };
	// A copy, so the panel's own description keeps its type and children. The text goes in as the
	// first child because expander takes its header from there, and a value for expanded is
	// carried along.
	const folding = { ...data, type: 'expander', children: [header, ...(data.children ?? [])] };
	// Folding a panel concerns nobody else.
	expander(parent, folding, builder, () => true);
	// expander returns only a boolean, so its element is picked up as the last one in the parent.
	// Nothing else may be appended there between these two steps.
	const element = parent.lastElementChild as HTMLElement;
	// Placed in the bar beside the label button and not within it, so that a click on it doesn't
	// fold the panel.
	addMoreOptions(element.querySelector<HTMLElement>('.ui-expander')!, data, builder);
	return element;
}

function overlayPanel(
	parent: HTMLElement,
	data: PanelJSON,
	closeCommand: string,
	builder: JSDialogBuilder,
): HTMLElement {
	const { container, header, closeWrapper, content } = buildOverlaySidebarPanel({
		id: elementIdOf(data.id ?? ''),
		title: builder._cleanText(data.text),
		cssClass: builder.options.cssClass,
		// A click only sends the command. Nothing here takes the panel off the page.
		onClose: () => builder.map.sendVyxCommand(closeCommand),
	});
	addMoreOptions(header, data, builder);
	// The wrapper is in the header already. Appending it again moves it behind the button for more
	// options, which keeps the close button last.
	header.append(closeWrapper);
	parent.append(container);
	builder.build(content, data.children ?? []);
	return container;
}

/** A button for what the panel leaves to a dialog. */
export function addMoreOptions(header: HTMLElement, data: PanelJSON, builder: JSDialogBuilder): void {
	if (!data.command) return;
	const holder = part('div', `ui-expander-icon-right ${builder.options.cssClass}`, header);
	const title = builder._cleanText(data.text);
	// The replacement is a function so that dollar signs in a title stay as they are. Given as a
	// string, the title "A$&B" would come out as "A{1}B". An empty title gives an empty label.
	const label = title && _('More Options for {1}').replace('{1}', () => title);
	const button = {
		type: 'toolitem',
		id: `${data.id}-more-options`,
		command: data.command,
		icon: QFUtil.getIconNameOfCommand('morebutton'),
		tooltip: label,
		aria: { label, role: 'popup' },
	};
	builder.build(holder, [button]);
}

interface OverlayPanelOptions {
	id: string;
	title: string;
	cssClass: string;
	onClose: () => void;
}

/** The frame of a panel that lies over the sidebar. Its elements aren't on the page yet. */
export function buildOverlaySidebarPanel({ id, title, cssClass, onClose }: OverlayPanelOptions) {
	const container = document.createElement('div');
	container.className = `ui-panel-container ${cssClass}`;
	// The other ids are made from this one: "x" leads to x-label, x-close-button and x-children.
	// It has to be unique on the page, as the content region finds its name through the heading's
	// id.
	container.id = id;
	const header = part('div', `ui-panel-header ${cssClass}`, container);
	const heading = part('h2', `ui-panel-title ${cssClass}`, header);
	heading.id = `${id}-label`;
	heading.textContent = title;
	const closeWrapper = part('div', 'close-navigation-wrapper', header);
	const close = part('button', 'close-navigation-button ui-panel-close-button', closeWrapper);
	close.type = 'button';
	close.id = `${id}-close-button`;
	close.ariaLabel = close.dataset.vexatip = _('Close');
	// What closing means is left to the caller, who also has to put the container on the page.
	close.addEventListener('click', onClose);
	const content = part('div', `ui-panel-content ${cssClass}`, container);
	content.id = `${id}-children`;
	content.role = 'region';
	content.setAttribute('aria-labelledby', heading.id);
	return { container, header, closeWrapper, content };
}

function deck(parent: HTMLElement, data: DeckJSON, builder: JSDialogBuilder): boolean {
	const { cssClass } = builder.options;
	const element = builder._createIdentifiable('div', `deck ${cssClass}`, parent, data);
	// Scripts can focus the deck, while the Tab key passes it by.
	element.tabIndex = -1;
	if (data.headerText) {
		const header = part('div', `ui-panel-header ui-deck-header ${cssClass}`, element);
		const heading = part('h2', `ui-panel-title ${cssClass}`, header);
		heading.id = `${element.id}-header-label`;
		heading.textContent = data.headerText;
	}
	builder.build(element, data.children ?? []);
	return false;
}

/**
 * The overlay frame has no type of its own here: a description gets it as a panel with a
 * closeCommand.
 */
export const panelWidgets = [widget('panel', panel), widget('deck', deck)];
