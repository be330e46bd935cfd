/** Lets the lists of slides fill the place of the document, as a grid of larger pictures; `map.paneExpander`. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import { createIconButton } from '../docks/ColumnOpener';

type PaneMode = 'normal' | 'expanded';

export class PaneExpander {
	static readonly PANEL_IDS = ['navigation-sidebar', 'slide-import-dock-wrapper'];

	private mode: PaneMode = 'normal';
	private readonly mainContent = document.getElementById('main-document-content')!;

	constructor(private readonly map: DocumentView) {
		const { signal } = map;
		map.on('doclayerinit', this.reset, this, signal);
		// Ahead of the panels, which Escape leaves.
		document.addEventListener('keydown', (event) => this.onKeyDown(event), { capture: true, signal });
	}

	getMode(): PaneMode {
		return this.mode;
	}

	toggle(): void {
		this.setMode(this.mode === 'expanded' ? 'normal' : 'expanded');
	}

	reset(): void {
		this.setMode('normal');
	}

	setMode(mode: PaneMode): void {
		if (mode === this.mode) return;
		this.mode = mode;
		const isExpanded = mode === 'expanded';
		this.mainContent.classList.toggle('panes-expanded', isExpanded);
		this.map._docLayer._preview?.setGridMode(isExpanded);
		this.map.slideImportPane?.setGridMode(isExpanded);
		this.updateToggles();
		this.map.navigator?.updateFloatingButtonVisibility();
		// Nobody should write where they can't see it.
		if (isExpanded && this.map.editorHasFocus()) this.map._docLayer._preview?.focusCurrentSlide();
	}

	/** A panel is about to close. Without any there is nothing to fill the place with. */
	onPanelClosing(closingPanelId: string): void {
		const isOpen = (id: string) => document.getElementById(id)?.classList.contains('visible');
		if (!PaneExpander.PANEL_IDS.some((id) => id !== closingPanelId && isOpen(id))) this.reset();
	}

	/** For the head of a panel. */
	createToggle(): HTMLButtonElement {
		const toggle = createIconButton(this.map, 'expandslides', _('Maximize to grid'), () => this.toggle());
		toggle.className = 'navigation-expand-button';
		PaneExpander.setToggleState(toggle, this.mode === 'expanded');
		return toggle;
	}

	private updateToggles(): void {
		for (const toggle of document.querySelectorAll<HTMLElement>('.navigation-expand-button')) {
			PaneExpander.setToggleState(toggle, this.mode === 'expanded');
		}
	}

	/** Its name stays, for who hears it. */
	static setToggleState(toggle: HTMLElement, expanded: boolean): void {
		toggle.ariaPressed = String(expanded);
		toggle.dataset.vexatip = expanded ? _('Exit grid') : _('Maximize to grid');
	}

	private onKeyDown(event: KeyboardEvent): void {
		const { jsdialog, dialog, tooltip } = this.map;
		const isForPopup =
			jsdialog?.hasDialogOpened() || jsdialog?.hasDropdownOpened() || dialog?.hasOpenedDialog();
		if (event.key !== 'Escape' || this.mode === 'normal' || isForPopup) return;
		event.preventDefault();
		event.stopPropagation();
		this.reset();
		tooltip?.dismiss();
		app.map._docLayer._preview?.focusCurrentSlide();
	}
}
