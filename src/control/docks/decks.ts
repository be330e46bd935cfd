/** The decks of the sidebar that open again with the next document, and the engine's commands for them. */

import type { DocumentView } from '../../map/DocumentView';

/** In every document. It shows unless another one was chosen. */
export const PROPERTY_DECK = 'PropertyDeck';

const slideDecks = ['SdSlideTransitionDeck', 'SdCustomAnimationDeck', 'SdMasterPagesDeck'];

const commands = new Map([
	['SdSlideTransitionDeck', '.vyx:SlideChangeWindow'],
	['SdCustomAnimationDeck', '.vyx:CustomAnimation'],
	['SdMasterPagesDeck', '.vyx:MasterSlidesPanel'],
]);

/** By their ids, which are the names of the preferences too. */
export function otherDecksOf(map: DocumentView): string[] {
	return map.getDocType() === 'presentation' ? slideDecks : ['StyleListDeck'];
}

export function commandOfDeck(id: string): string {
	return commands.get(id) ?? `.vyx:SidebarDeck.${id}`;
}
