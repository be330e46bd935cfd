/**
 * The classic menus above the document; `map.menubar`. They are described as data (`definitions/`) and built anew
 * whenever it may have changed what somebody can do. On phones the same entries are rows of the wizard.
 */

import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import type { DocumentView } from '../../map/DocumentView';
import { Control } from '../Control';
import { building } from './building';
import { choices } from './choices';
import type { MenuEntry } from './definitions/MenuEntry';
import { createMenuOptions, type MenuOptions } from './definitions/options';
import { extensionMenus } from './extensionMenus';
import { hiding } from './hiding';
import { liveMenus } from './liveMenus';
import type { MenuWidget } from './MenuWidget';
import { phoneTrees } from './phoneTrees';
import { states } from './states';
import { visibility } from './visibility';
import './menubar.css';

const topics = joinTopics(
	building,
	visibility,
	hiding,
	states,
	choices,
	liveMenus,
	extensionMenus,
	phoneTrees,
);
type Topics = typeof topics;

export interface Menubar extends Topics {}

export class Menubar extends Control {
	static {
		addTopics(Menubar, topics);
	}

	declare options: MenuOptions;
	/** The list on the page, while the control is there. */
	_menubarCont: HTMLElement | null = null;
	_widget?: MenuWidget;
	/** The ids of entries that somebody has hidden. */
	readonly _hiddenItems = new Set<string>();
	_isFileODF = true;
	/** The host's, for while the document is only read. */
	readonly _hostButtons: MenuEntry[] = [];

	constructor() {
		super(createMenuOptions());
	}

	override onAdd(map: DocumentView): void {
		const { signal } = this;
		this._placeList();
		this._menubarCont!.addEventListener('keydown', (event) => this._onKeyDown(event), { signal });
		map.on('doclayerinit', this._onDocLayerInit, this, signal);
		map.on('addmenu', this._addMenu, this, signal);
		map.on('languagesupdated', this._onInitLanguagesMenu, this, signal);
		map.on('updatetoolbarcommandvalues', this._onStyleMenu, this, signal);
		map.on('themechanged', () => this.refresh(), signal);
		app.events.on('updatepermission', () => this.refresh(), signal);
		if (window.mode.isSmallScreenDevice()) this._openFromSwitch();
		if (map.getDocType()) this._onDocLayerInit();
		else this._initializeMenu(this.options.initial);
	}

	override onRemove(): void {
		this._widget?.destroy();
		this._menubarCont?.remove();
		this._menubarCont = null;
	}
}
