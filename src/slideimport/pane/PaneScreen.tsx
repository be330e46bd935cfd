/**
 * What the import pane shows. All of it is made once and then changed in place: people type in it, and the server tells
 * news of its sources at any time.
 */

import { QFUtil } from '../../app/QFUtil';
import { addDockFrame, regionOf } from '../../control/docks/dockFrame';
import { Tooltip } from '../../control/tooltips/Tooltip';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import { bars } from '../../map/view/focusRing';
import type { SlideImportSource } from '../sources/SlideImportSource';
import { InsertOptions } from './InsertOptions';
import { setChildren, showText } from './inPlace';
import type { SlideImportPane } from './SlideImportPane';
import { SourceRow } from './SourceRow';
import './pane.css';

/**
 * Builds the pane's elements once in the constructor and afterwards brings them in line with the
 * pane's state through update(). The state lives in SlideImportPane: handlers here change it or
 * call the session, and update() reads it back. For each source there is one SourceRow, reused
 * from one update to the next, so that focus and scrolling within it can last. Names and positions
 * are measured in a later layout callback, once the new contents are in place.
 */
export class PaneScreen {
	readonly wrapper = document.getElementById('slide-import-dock-wrapper')!;
	/**
	 * Keyed by the source object itself, not by its key: a new object for the same presentation
	 * gets a new row.
	 */
	private rows = new Map<SlideImportSource, SourceRow>();
	private readonly addButtons: HTMLElement[] = [];
	private readonly empty: HTMLElement;
	private readonly body: HTMLElement;
	private readonly showAll: HTMLElement;
	private readonly filter: HTMLInputElement;
	private readonly list = (
		<ul class="slide-import-source-list" aria-label={_('Presentations to import from')} />
	) as HTMLElement;
	private readonly status = (<div class="slide-import-status" role="status" />) as HTMLElement;
	private readonly error = (<span />) as HTMLElement;
	private readonly retry: HTMLElement;
	private readonly options: InsertOptions;
	private readonly insert: HTMLElement;

	/**
	 * The order matters: makeBody() puts showAll, filter, retry, options and insert into its
	 * markup, so they must exist before it runs.
	 */
	constructor(private readonly pane: SlideImportPane) {
		const { map, session } = pane;
		this.showAll = (
			<button type="button" class="ui-link slide-import-show-all" onClick={() => pane.toggleAll()} />
		) as HTMLElement;
		this.filter = (
			<input
				type="text"
				class="ui-edit-input slide-import-filter"
				placeholder={_('Filter presentations')}
				aria-label={_('Filter presentations')}
				onInput={() => this.filterBy(this.filter.value)}
				onKeyDown={(event) => {
					// With no filter text, Escape is left alone and goes on to whoever else
					// listens for it.
					if (event.key !== 'Escape' || !pane.filterText) return;
					event.preventDefault();
					this.filter.value = '';
					// Setting the value from code fires no input event, so the filter has to be
					// applied by hand.
					this.filterBy('');
				}}
			/>
		) as HTMLInputElement;
		this.filter.value = pane.filterText;
		this.retry = (
			<button
				type="button"
				class="ui-pushbutton slide-import-retry"
				onClick={() => {
					// The focus moves first, because a retry can clear the error, and update()
					// then hides this button while it would still hold the keyboard.
					this.insert.focus();
					session.error?.retry?.();
				}}
			>
				{_('Retry')}
			</button>
		) as HTMLElement;
		this.options = new InsertOptions(pane);
		this.insert = (
			<button
				type="button"
				class="ui-pushbutton slide-import-insert"
				onClick={() => {
					// The button is marked as disabled for assistive technology only and still
					// gets clicks, so the check has to be made here.
					if (pane.canInsert()) session.insertSelected();
				}}
			/>
		) as HTMLElement;
		this.empty = this.makeEmpty();
		this.body = this.makeBody();
		const content = (
			<div class="slide-import">
				{this.empty}
				{this.body}
			</div>
		) as HTMLElement;
		document.getElementById('slide-import-panel')!.append(content);
		this.addFrame(content);
		Tooltip.attachToContents(content, map);
		// Who has inserted slides writes on them next. Letters mean nothing to buttons and slides.
		content.addEventListener('keydown', ({ key, ctrlKey, metaKey, altKey, target }) => {
			// Named keys such as "Enter" are longer than one character. Digits and punctuation
			// count as letters here; the space bar doesn't, as it presses buttons.
			const isLetter = key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey;
			if (isLetter && target !== this.filter) map.focus();
		});
	}

	private addFrame(content: HTMLElement): void {
		const { wrapper, pane } = this;
		const { map } = pane;
		const heading = addDockFrame(map, wrapper, content, () => {
			pane.close();
			map.focus();
		});
		heading.textContent = _('Import slides');
		const close = heading.parentElement!.querySelector<HTMLElement>('.dock-close')!;
		close.ariaLabel = close.dataset.vexatip = _('Close slide import');
		if (map.paneExpander) heading.after(map.paneExpander.createToggle());
		bars.push(regionOf(wrapper, content));
	}

	/**
	 * Called once for the empty state and once for the body. Both buttons are collected so that
	 * update() can enable or disable them together.
	 */
	private makeAddButton(className: string): HTMLElement {
		const button = (
			<button type="button" class={className} onClick={() => this.pane.browseForImport()}>
				{_('Add presentation…')}
			</button>
		) as HTMLElement;
		this.addButtons.push(button);
		return button;
	}

	private makeEmpty(): HTMLElement {
		const image = (<img alt="" />) as HTMLElement;
		QFUtil.setImage(image, 'slide-deck-large.svg', this.pane.map);
		return (
			<div class="slide-import-empty">
				<span class="slide-import-empty-icon" aria-hidden="true">
					{image}
				</span>
				<p class="slide-import-empty-title">{_('No presentations yet')}</p>
				<p class="slide-import-empty-text">
					{_('Add a presentation to browse its slides and insert them into this deck.')}
				</p>
				{this.makeAddButton('ui-pushbutton slide-import-add')}
			</div>
		) as HTMLElement;
	}

	private makeBody(): HTMLElement {
		return (
			<div class="slide-import-body">
				<div class="slide-import-sources">
					<div class="slide-import-sources-head">
						<h3 class="slide-import-sources-title">{_('Slide sources')}</h3>
						{this.showAll}
						{this.makeAddButton('ui-link slide-import-add-link')}
					</div>
					{this.filter}
					{this.list}
				</div>
				{this.status}
				<div class="slide-import-error" role="alert">
					{this.error}
					{this.retry}
				</div>
				{this.options.element}
				{this.options.sectionChoice}
				<div class="slide-import-footer">{this.insert}</div>
			</div>
		) as HTMLElement;
	}

	/**
	 * Also finds the row of a source that the filter hides; such a row isn't in the document. A
	 * source that came after the last update has none yet.
	 */
	rowOf(source: SlideImportSource): SourceRow | undefined {
		return this.rows.get(source);
	}

	private filterBy(text: string): void {
		this.pane.filterText = text;
		this.update();
	}

	/**
	 * Can be run at any time and as often as needed: rows, texts and list entries that are already
	 * right stay as they are.
	 */
	update(): void {
		const { pane } = this;
		const { sources, session } = pane;
		this.empty.hidden = sources.length > 0;
		this.body.hidden = !sources.length;
		for (const button of this.addButtons) button.toggleAttribute('disabled', !app.linkToken);
		// Takes two sources or more. Without a pane expander the mode is undefined, which hides
		// the button as well.
		this.showAll.hidden = sources.length < 2 || pane.map.paneExpander?.getMode() !== 'expanded';
		showText(
			this.showAll,
			sources.some(({ expanded }) => expanded) ? _('Hide all slides') : _('Show all slides'),
		);
		this.filter.hidden = !pane.offersFilter();
		// Built anew from the current sources: going from A, B to B, C keeps the row of B, drops
		// that of A and makes one for C. Sources that are filtered out keep theirs.
		this.rows = new Map(
			sources.map((source) => [source, this.rows.get(source) ?? new SourceRow(pane, source)]),
		);
		const shown = pane.shownSources().map((source) => this.rows.get(source)!);
		// Rows that the filter hides aren't brought up to date here. They catch up in the update
		// that shows them again.
		for (const row of shown) row.update();
		setChildren(
			this.list,
			shown.map(({ element }) => element),
		);
		const texts: Record<string, string> = {
			opening: _('Opening file...'),
			inserting: _('Inserting slides...'),
		};
		// States without a text of their own empty the status line.
		showText(this.status, texts[session.state] ?? '');
		showText(this.error, session.error?.message ?? '');
		this.retry.hidden = !session.error?.retry;
		this.updateInsert();
		// Widths and positions can be measured only once the changes above are laid out.
		app.layoutingService.onDrain(() => {
			for (const row of shown) row.nameWhatIsCut();
			this.scrollToRow();
		});
	}

	/**
	 * Leaves the rows alone, so it can also be called by itself when only the options or the
	 * button have changed.
	 */
	updateInsert(): void {
		const { pane, insert } = this;
		this.options.update();
		showText(insert, pane.insertButtonLabel());
		// Disabled outright, it would lose the focus, and the next key would go into the document.
		insert.ariaDisabled = String(!pane.canInsert());
		insert.dataset.vexatip = insert.ariaDescription = pane.insertLandsText();
	}

	/** The source that was just opened goes to the top. Its slides, which make room for that, may still be on their way. */
	private scrollToRow(): void {
		const { pane, list } = this;
		const source = pane.findSource(pane.scrollRowToTop);
		const row = source && this.rowOf(source)?.element;
		if (!source || !row?.isConnected) return;
		// Both tops are measured from the window, so their difference is how far to scroll. With
		// the row at 340, the list at 200 and scrollTop at 50, it becomes 190.
		list.scrollTop += row.getBoundingClientRect().top - list.getBoundingClientRect().top;
		// The list can't scroll further than its content allows. Until the slides are there, or
		// the source is degraded, the key stays and the next update scrolls again.
		if (source.slides.length || pane.degraded(source)) pane.scrollRowToTop = '';
	}
}
