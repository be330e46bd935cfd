/** The engine's panels beside the document, a deck at a time; `map.sidebar`. The next document opens the same deck. */

import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { panes } from '../../map/view/focusRing';
import { isShown } from '../../protocol/dialogs/widgets';
import { WindowId } from '../../protocol/dialogs/windows';
import { MessageRouter } from '../jsdialog/host/messageRouter';
import { commandOfDeck, otherDecksOf, PROPERTY_DECK } from './decks';
import { addDockFrame, regionOf } from './dockFrame';
import { SidebarBase } from './SidebarBase';
import { addColumn } from './takeTurns';

export class Sidebar extends SidebarBase {
	readonly deckState = { activeDeckId: '' };
	/** Until it comes, the engine may describe another one on the way. */
	private targetDeck: string | null = null;

	/** Of the dock, whoever has it. */
	readonly heading: HTMLElement;

	constructor(map: DocumentView) {
		super(map, 'sidebar', WindowId.Sidebar);
		this.heading = addDockFrame(map, this.wrapper, this.container, () => this.closeByHand());
		map.on('sidebar', this.onSidebar, this, map.signal);
		panes.push(regionOf(this.wrapper, this.container));
		addColumn(this.wrapper, {
			close: () => this.closeForNow(),
			reopen: () => map.sendVyxCommand(this.commandForDeck(this.deckState.activeDeckId)),
		});
		MessageRouter.flushPending('sidebar');
	}

	onSidebar({ data }: MapEvents['sidebar']): void {
		if (data.action) {
			// The answer to a wish to hide it may come when another component has the dock, or nobody has.
			if (this.isVisible()) this.closeSidebar();
			return;
		}
		const deck = data.children?.find((child) => child.type === 'deck' && isShown(child));
		if (!deck?.id || (this.targetDeck && this.commandForDeck(deck.id) !== this.targetDeck)) return;
		this.targetDeck = null;
		this.heading.textContent = this.builder._cleanText(deck.text);
		this.buildContent(data.id, [deck]);
		this.deckState.activeDeckId = deck.id;
		this.rememberDeck(deck.id);
		if (!this.isVisible()) this.showSidebar();
	}

	/** Those that the preferences don't know leave them as they are. */
	private rememberDeck(shown: string): void {
		const { uiManager } = this.map;
		const decks = [PROPERTY_DECK, ...otherDecksOf(this.map)];
		const isKnown = (id: string) =>
			uiManager.getBooleanDocTypePref(id, id === PROPERTY_DECK) === (id === shown);
		if (!decks.includes(shown) || decks.every(isKnown)) return;
		uiManager.setDocTypeMultiplePrefs(Object.fromEntries(decks.map((id) => [id, id === shown])));
	}

	/** Nobody has any use for it now. It comes back when that changes, and with the next document. */
	closeForNow(): void {
		if (this.wrapper.classList.contains('visible')) this.showSidebarImpl(false, false);
		this.map.sendVyxCommand('.vyx:SidebarHide');
	}

	private closeByHand(): void {
		const isOwn = this.isVisible();
		this.closeSidebar();
		if (isOwn) this.map.sendVyxCommand('.vyx:SidebarHide');
	}

	commandForDeck(deck: string): string {
		return commandOfDeck(deck);
	}

	/** The command of the deck that is to show, or null. */
	setupTargetDeck(command: string | null): void {
		this.targetDeck = command;
	}
}
