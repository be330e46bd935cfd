/** Which decks each type of document has, and how people open them. */

import { WindowId } from '../../../src/protocol/dialogs/windows';
import type { SheetView } from '../../sheet/SheetView';
import { EffectsDeck } from '../../slides/effects/EffectsDeck';
import type { SlidesView } from '../../slides/SlidesView';
import type { TextView } from '../../text/TextView';
import type { View } from '../../View';
import { SheetProperties } from './SheetProperties';
import type { SidebarDeck } from './SidebarDeck';
import { StyleList } from './StyleList';
import { TextProperties } from './TextProperties';

type Commands<Viewed> = [name: string, run: (view: Viewed) => void][];
/**
 * Nothing but `open` is asked of a deck here, so classes for different views fit into the same
 * table.
 */
type Deck<Viewed extends View> = new (view: Viewed) => { open(): void };

/** By the names of their commands. The first one shows when nobody says which. */
function deckCommands<Viewed extends View>(decks: Record<string, Deck<Viewed>>): Commands<Viewed> {
	const command = (name: string) => `.vyx:${name}`;
	const names = Object.keys(decks);
	const show = (view: Viewed, shown?: string) => {
		// Each switch is set anew, so at most one deck is marked as shown, and none when `shown`
		// is missing.
		for (const name of names) view.switches.set(command(name), name === shown);
		// Without a name, whatever is open in the window of the sidebar is closed; if nothing is,
		// nothing happens.
		if (shown) new decks[shown](view).open();
		else (view.dialogs.get(String(WindowId.Sidebar)) as SidebarDeck | undefined)?.close();
	};
	const isOpen = (view: Viewed) => view.dialogs.has(String(WindowId.Sidebar));
	// `SidebarShow` leaves an open deck as it is. The command of a deck works both ways: it closes
	// the sidebar if its own switch is on, and otherwise shows its deck.
	return [
		['.vyx:SidebarShow', (view) => !isOpen(view) && show(view, names[0])],
		['.vyx:SidebarHide', (view) => show(view)],
		...names.map((name): Commands<Viewed>[0] => [
			command(name),
			(view) => show(view, view.switches.get(command(name)) ? undefined : name),
		]),
	];
}

/**
 * The order counts: `SidebarShow` opens the first.
 */
export const textDecks = deckCommands<TextView>({
	'SidebarDeck.PropertyDeck': TextProperties,
	'SidebarDeck.StyleListDeck': StyleList,
});
/**
 * Slides share the deck for text, which leaves out its statistics where no words are counted.
 */
export const slideDecks = deckCommands<SlidesView>({
	'SidebarDeck.PropertyDeck': TextProperties,
	CustomAnimation: EffectsDeck,
});
export const sheetDecks = deckCommands<SheetView>({ 'SidebarDeck.PropertyDeck': SheetProperties });
