/**
 * The bar under the document: where one is in it, its language, and the zoom; `map.statusBar`. Its texts are states
 * that the engine reports.
 */

import { lengthFormat } from '../../app/interface/lengths';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { CommandStatus } from '../../map/handler/StateChanges';
import { bars, type FocusRegion, topBar } from '../../map/view/focusRing';
import type { DocumentType } from '../../protocol/session';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { FindFocusableWithin, GetFocusableElements } from '../jsdialog/focus/focusables';
import { part } from '../jsdialog/layout/frames';
import { MakeStatusPriority, RefreshScrollables } from '../jsdialog/layout/scrollableBars';
import { languageButton, zoomButtons } from './statusButtons';
import { type StatusItemJSON, statusItems } from './statusItems';
import './statusBar.css';

/** Only those who write have any use for them. */
const writingItems = ['insertmode', 'statusselectionmode'];

const TWIPS_PER_INCH = 1440;
const formatLength = lengthFormat(2);

interface TwipsBox {
	minX: number;
	minY: number;
	width: number;
	height: number;
}

export class StatusBar {
	private readonly _builder: JSDialogBuilder;
	/** By the id of the item; the last element of each has its text. */
	private readonly _containers = new Map<string, HTMLElement>();

	constructor(map: DocumentView, docType: DocumentType) {
		const { signal } = map;
		const items = statusItems[docType];
		this._builder = new JSDialogBuilder({ map, cssClass: 'statusbar', suffix: 'statusbar' });
		const bar = document.getElementById('toolbar-down')!;
		bar.ariaLabel = _('Status Bar');
		const scrollable = part('div', 'ui-statusbar', bar);
		const row = part('div', 'ui-statusbar-row', scrollable);
		for (const item of items) this._addItem(row, item);
		zoomButtons(row, this._builder);
		MakeStatusPriority(scrollable, items);
		RefreshScrollables();

		for (const { id, state, textOf } of items) {
			const show = ({ value }: CommandStatus) => {
				if (typeof value === 'string') this.updateHtmlItem(id, textOf?.(value) ?? value);
			};
			if (state) map.stateChangeHandler.follow(state, show, signal);
		}
		app.events.on('updatepermission', () => this._updateToolbarsVisibility(), signal);
		this._updateToolbarsVisibility();
		// One step back from the document.
		bars.splice(bars.indexOf(topBar) + 1, 0, regionOf(bar));
		// Hidden, it can't be measured.
		map.on('statusbarchanged', RefreshScrollables, signal);
		bar.addEventListener('keydown', (event) => this._onKeyDown(event), { signal });
	}

	showItem(id: string, shown: boolean): void {
		const container = this._containers.get(id);
		if (container) container.hidden = !shown;
	}

	enableItem(id: string, enabled: boolean): void {
		const button = this._containers.get(id)?.querySelector('button');
		if (button) button.disabled = !enabled;
	}

	/** A text of another length may need room that isn't there. */
	updateHtmlItem(id: string, value: string): void {
		const element = this._containers.get(id)?.lastElementChild;
		if (!element || element.textContent === value) return;
		const isLonger = element.textContent!.length !== value.length;
		element.textContent = value;
		if (isLonger) RefreshScrollables();
	}

	/** Where the selected drawing objects are, and how large. Null when there are none. */
	showObjectGeometry(box: TwipsBox | null): void {
		const lengthOf = (twips: number) => formatLength(twips / TWIPS_PER_INCH);
		this.updateHtmlItem('objectposition', box ? `${lengthOf(box.minX)} / ${lengthOf(box.minY)}` : '');
		this.updateHtmlItem('objectsize', box ? `${lengthOf(box.width)} × ${lengthOf(box.height)}` : '');
	}

	/** What the selected part of a chart is called, if one is selected. */
	showChartPartText(text: string | null): void {
		this.updateHtmlItem('selectiontext', text ?? '');
	}

	private _onKeyDown(event: KeyboardEvent): void {
		const { key, target, currentTarget } = event;
		if (key !== 'Escape' && key !== 'ArrowLeft' && key !== 'ArrowRight') return;
		event.preventDefault();
		if (key === 'Escape') {
			this._builder.map.focus();
			return;
		}
		const buttons = GetFocusableElements(currentTarget as HTMLElement);
		const at = buttons.indexOf(target as HTMLElement) + (key === 'ArrowRight' ? 1 : -1);
		buttons[at]?.focus();
	}

	private _addItem(row: HTMLElement, { id }: StatusItemJSON): void {
		const container = part('div', 'ui-statusbar-item', row);
		container.id = `${id}-container`;
		if (id === 'languagestatus') languageButton(container, this._builder);
		else this._builder.build(container, [{ type: 'htmlcontent', htmlId: id }]);
		this._containers.set(id, container);
	}

	private _updateToolbarsVisibility(): void {
		const isReading = this._builder.map.isReadOnlyMode();
		this.enableItem('languagestatus', !isReading);
		for (const id of writingItems) this.showItem(id, !isReading);
	}
}

/** For F6. */
function regionOf(bar: HTMLElement): FocusRegion {
	const hasFocus = () => bar.contains(document.activeElement);
	return {
		available: () => bar.checkVisibility(),
		hasFocus,
		focus() {
			FindFocusableWithin(bar, 'next')?.focus();
			return hasFocus();
		},
	};
}
