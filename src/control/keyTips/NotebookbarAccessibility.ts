/** The letters of the ribbon: first those of the tabs, then those of what stands in the chosen one's page. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { FindFocusableWithin } from '../jsdialog/focus/focusables';
import type { NotebookbarBase } from '../notebookbar/NotebookbarBase';
import type { Tip } from './KeyTipBoxes';
import { KeyTipMode } from './KeyTipMode';
import { getTipsOf, getTopTips } from './ribbonTips';

/**
 * Works in two stages: the letters of a tab click it and bring up boxes for its page, and the
 * letters there press a control. A flag tells getTips which stage it is, and a reset puts it back
 * to the tabs. While boxes show, changes of class in the ribbon draw them again.
 */
export class NotebookbarAccessibility extends KeyTipMode {
	private _isInPage = false;
	/** Groups fold as a page finds its width, and buttons come and go. */
	private readonly _changes = new MutationObserver(() => this.show());

	protected override isInUse(): boolean {
		return document.body.dataset.userinterfacemode === 'notebookbar' && Boolean(this._selectedTab);
	}

	protected override getTips(): Tip[] {
		return this._isInPage ? getTipsOf(this._ribbon.getOpenPage()) : getTopTips(this._ribbon);
	}

	protected override show(): void {
		super.show();
		const tab = this._selectedTab;
		// A function as the replacement keeps a $ in a tab's name from being read as a pattern.
		this.describe(tab ? _('{0} tab selected').replace('{0}', () => tab.textContent) : '');
		this._markTab();
		// Marking the tab may change classes in the ribbon. Disconnecting after it drops those
		// records, or show would set itself off again and again.
		this._changes.disconnect();
		this._changes.observe(this._ribbon.container, { subtree: true, attributeFilter: ['class'] });
	}

	protected override reset(): void {
		this._changes.disconnect();
		this._isInPage = false;
		this._markTab(false);
		super.reset();
	}

	protected override choose(tip: Tip): void {
		if (!tip.opensTab) {
			super.choose(tip);
			return;
		}
		document.getElementById(tip.id)!.click();
		if (app.map.backstageView?.isOpen()) {
			// The blur listener of the base class does the reset here.
			this.accessibilityInputElement.blur();
			return;
		}
		// Clears the letters typed for the tab, which would otherwise filter those of the page.
		// The flag is set afterwards, as reset takes it back.
		this.reset();
		this._isInPage = true;
		this.show();
	}

	protected override move(key: string): void {
		if (key === 'ArrowUp') this._selectedTab?.focus();
		else if (key === 'ArrowDown') this._firstControl?.focus();
		else this._stepTo(key === 'ArrowRight' ? 1 : -1);
	}

	/** Round and round. */
	private _stepTo(step: 1 | -1): void {
		const tabs = [...document.querySelectorAll<HTMLElement>('.ui-tab.notebookbar:not(.hidden)')];
		// With three tabs, left from the first gives -1 % 3 = -1, which at() takes as the last;
		// right from the last gives 3 % 3 = 0.
		const next = tabs.at((tabs.indexOf(this._selectedTab!) + step) % tabs.length);
		next?.click();
		next?.focus();
	}

	private _markTab(isMarked = true): void {
		document.querySelector('.add-focus-to-tab')?.classList.remove('add-focus-to-tab');
		if (isMarked) this._selectedTab?.classList.add('add-focus-to-tab');
	}

	private get _ribbon(): NotebookbarBase {
		return app.map.uiManager.notebookbar!;
	}

	private get _selectedTab(): HTMLElement | null {
		return document.querySelector('.ui-tab.notebookbar.selected');
	}

	private get _firstControl(): HTMLElement | null {
		const page = document.querySelector('#notebookbar .ui-content:not(.hidden)');
		return page && FindFocusableWithin(page, 'next');
	}
}
