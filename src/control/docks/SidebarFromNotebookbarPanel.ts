/**
 * Tabs of the ribbon as decks beside the slides; `map.sidebarFromNotebookbar`. They have the dock in turns with the
 * engine's panels, and their widgets are those of the ribbon: what the engine says of them is for both.
 */

import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { WindowId } from '../../protocol/dialogs/windows';
import type { DialogEvents } from '../jsdialog/events';
import type { RibbonModel } from '../notebookbar/RibbonModel';
import type { Sidebar } from './Sidebar';
import { SidebarBase } from './SidebarBase';

const decks = {
	animations: { title: _('Animations'), tab: 'Animation', command: 'animationdeck' },
	transitions: { title: _('Transitions'), tab: 'Transition', command: 'transitiondeck' },
};
type Deck = keyof typeof decks;

const engineDecks = ['SidebarDeck.PropertyDeck', 'ModifyPage', 'CustomAnimation', 'MasterSlidesPanel'];

export class SidebarFromNotebookbarPanel extends SidebarBase {
	private activeDeck?: Deck;

	constructor(
		map: DocumentView,
		private readonly sidebar: Sidebar,
		private readonly ribbon: RibbonModel,
	) {
		super(map, 'notebookbar', WindowId.Notebookbar, 'sidebar');
		const follow = ({ wrapper }: { wrapper: HTMLElement }) =>
			wrapper === this.wrapper && this.showHighlight();
		map.on('dockcontent', follow, map.signal);
		this.showHighlight();
	}

	toggleAnimationsSidebar(): void {
		this.toggle('animations');
	}
	toggleTransitionsSidebar(): void {
		this.toggle('transitions');
	}

	private toggle(deck: Deck): void {
		if (this.isShowingDeck(deck)) this.closePanelDeck();
		else this.open(deck);
	}

	private isShowingDeck(deck: Deck): boolean {
		const { classList } = this.wrapper;
		return this.activeDeck === deck && classList.contains('visible') && !classList.contains('coreBased');
	}

	closePanelDeck(): void {
		this.closeSidebar();
	}

	private open(deck: Deck): void {
		const { title, tab } = decks[deck];
		// Else its button would only close the engine's panel, which nobody sees.
		if (this.sidebar.isVisible()) this.map.sendVyxCommand('.vyx:SidebarHide');
		this.sidebar.setupTargetDeck(null);
		const items = this.ribbon.getWidget(`${tab}-container`)?.children ?? [];
		const panel = {
			id: `${deck}-panel`,
			type: 'panel',
			text: title,
			expanded: true,
			children: items.flatMap(standing),
		};
		this.sidebar.heading.textContent = title;
		this.buildContent(WindowId.Notebookbar, [{ id: `${deck}-deck`, type: 'deck', children: [panel] }]);
		this.activeDeck = deck;
		this.showSidebar();
	}

	/** The buttons of the decks, of which one at most is pressed. */
	private showHighlight(): void {
		const { stateChangeHandler, uiManager } = this.map;
		const tell = (command: string, isOn: boolean) => {
			if (stateChangeHandler.statusOf(command).isOn !== isOn) uiManager.reportToggleState(command, isOn);
		};
		const names = Object.keys(decks) as Deck[];
		for (const name of names) tell(decks[name].command, this.isShowingDeck(name));
		if (!names.some((name) => this.isShowingDeck(name))) return;
		for (const name of engineDecks) {
			if (stateChangeHandler.statusOf(name).isOn) tell(`.vyx:${name}`, false);
		}
	}

	// --- Most of what the engine says of the ribbon is of other tabs

	override onJSUpdate(event: Pick<DialogEvents['jsdialogupdate'], 'data'>): boolean {
		return this.has(event.data.control.id) && super.onJSUpdate(event);
	}

	override onJSAction(event: DialogEvents['jsdialogaction']): boolean {
		return this.has(event.data.data.control_id) && super.onJSAction(event);
	}

	private has(id = ''): boolean {
		return this.model.getWidget(id) !== undefined;
	}
}

/** What lies side by side in the ribbon stands one below the other here, and galleries show whole. Nobody needs the way here. */
function standing(item: WidgetJSON): WidgetJSON[] {
	const { type, children = [] } = item;
	if (type === 'separator' || type === 'bigcustomtoolitem') return [];
	if (type === 'overflowgroup' || type === 'iconviewlist') return children.flatMap(standing);
	return [item];
}
