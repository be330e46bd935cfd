/**
 * What the cleanup panel shows. Findings are drawn anew with each list; while the engine works on them, only its status
 * changes.
 */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import type { CleanupCategory, CleanupRow } from '../../protocol/slides/cleanup';
import type { CleanupSidebar } from './CleanupSidebar';
import {
	cleanupTools,
	optionsSummary,
	resolutionText,
	rowDetail,
	rowText,
	savingText,
	statusText,
	totalText,
} from './cleanupTexts';
import './cleanup.css';

/**
 * In DPI, except 0, which stands for leaving images alone.
 */
const CLEANUP_RESOLUTIONS = [0, 96, 150, 220, 300];

/**
 * The frame is built once, in the constructor, and its elements are kept. After that, update
 * rewrites texts and visibility from the panel's state, and drawFindings replaces the contents of
 * the findings and ends with an update. Presses go straight to the panel, whose changes come back
 * through these two methods.
 */
export class CleanupView {
	readonly element: HTMLElement;
	private readonly message = (<p id="cleanup-message" role="status" />) as HTMLElement;
	private readonly scan: HTMLButtonElement;
	private readonly phase = (<span id="cleanup-status-text" role="status" />) as HTMLElement;
	private readonly stop: HTMLButtonElement;
	private readonly bar = (<progress aria-label={_('Cleanup progress')} />) as HTMLProgressElement;
	private readonly figures = (<span id="cleanup-progress-figures" />) as HTMLElement;
	private readonly status: HTMLElement;
	private readonly summaryOfOptions = (<span class="cleanup-secondary" />) as HTMLElement;
	private readonly options: HTMLElement;
	/** Nothing in it can be used during a run. */
	private readonly findings = (<fieldset id="cleanup-findings" />) as HTMLFieldSetElement;
	private readonly fields: HTMLFieldSetElement;
	private readonly total = (<span id="cleanup-total" />) as HTMLElement;
	private readonly fixAll: HTMLButtonElement;
	private readonly summary: HTMLElement;
	/**
	 * Each redraw makes new details elements, so which groups people have closed is remembered
	 * here.
	 */
	private readonly folded = new Set<CleanupCategory>();
	/** Where people go on once a finding is gone. */
	private nextFocus?: string;

	/**
	 * This only builds the elements. Messages, figures and findings stay blank until the panel
	 * calls drawFindings for the first time.
	 */
	constructor(private readonly panel: CleanupSidebar) {
		const button = (id: string, text: string, press: () => void) =>
			(
				<button type="button" id={id} class="ui-pushbutton" onClick={press}>
					{text}
				</button>
			) as HTMLButtonElement;
		this.scan = button('cleanup-scan', _('Scan'), () => panel.scan());
		this.stop = button('cleanup-stop', _('Stop Cleanup'), () => panel.stop());
		this.fixAll = button('cleanup-fix-all', _('Fix all'), () => panel.fixAll());
		// Makes this the form's only submit button, so Enter in the quality field presses it. The
		// form cancels the submission itself, which would otherwise load a page.
		this.fixAll.type = 'submit';
		this.status = (
			<div id="cleanup-status">
				<div class="cleanup-line">
					{this.phase}
					{this.stop}
				</div>
				<div class="cleanup-line">
					{this.bar}
					{this.figures}
				</div>
			</div>
		) as HTMLElement;
		this.fields = this.makeFields();
		this.options = (
			<details id="cleanup-options">
				<summary>
					{_('Options')}
					{this.summaryOfOptions}
				</summary>
				{this.fields}
			</details>
		) as HTMLElement;
		this.summary = (
			<div id="cleanup-summary" role="status">
				{this.total}
				{this.fixAll}
			</div>
		) as HTMLElement;
		this.element = (
			<form class="cleanup" onSubmit={(event) => event.preventDefault()}>
				{this.message}
				{this.scan}
				{this.status}
				{this.options}
				{this.findings}
				{this.summary}
			</form>
		) as HTMLElement;
	}

	private makeFields(): HTMLFieldSetElement {
		// The handlers below write straight into the panel's options, which the next scan sends.
		const { chosen } = this.panel;
		const resolution = (
			<select
				id="cleanup-resolution"
				class="ui-listbox-input"
				onChange={() => {
					chosen.resolution = Number(resolution.value);
					this.showOptions();
				}}
			>
				{CLEANUP_RESOLUTIONS.map((dpi) => (
					<option value={String(dpi)}>{resolutionText(dpi)}</option>
				))}
			</select>
		) as HTMLSelectElement;
		const quality = (
			<input
				id="cleanup-quality"
				type="number"
				class="ui-edit-input"
				min="1"
				max="100"
				step="5"
				onChange={() => {
					const value = Math.round(Number(quality.value));
					// An empty field would turn into 0 and then 1, so it is checked first and
					// keeps the last quality. Otherwise 72.6 becomes 73, 250 becomes 100 and 0
					// becomes 1.
					if (quality.value && Number.isFinite(value)) chosen.quality = Math.min(100, Math.max(1, value));
					// Shows the value that was accepted in place of what was typed.
					quality.value = String(chosen.quality);
					this.showOptions();
				}}
			/>
		) as HTMLInputElement;
		const sharing = (
			<input
				id="cleanup-sharing"
				type="checkbox"
				onChange={() => {
					chosen.forPublication = sharing.checked;
					this.showOptions();
				}}
			/>
		) as HTMLInputElement;
		// The value of a select can only be set once its options exist, so this comes after the
		// markup.
		resolution.value = String(chosen.resolution);
		quality.value = String(chosen.quality);
		sharing.checked = chosen.forPublication;
		return (
			<fieldset>
				<label for="cleanup-resolution">{_('Image resolution')}</label>
				{resolution}
				<label for="cleanup-quality">{_('JPEG quality')}</label>
				{quality}
				<label for="cleanup-sharing">{_('Prepare for sharing')}</label>
				{sharing}
			</fieldset>
		) as HTMLFieldSetElement;
	}

	private showOptions(): void {
		this.summaryOfOptions.textContent = optionsSummary(this.panel.chosen);
	}

	/** All but the findings. */
	update(hadFocus = this.element.contains(document.activeElement)): void {
		// The default for hadFocus only holds while the focused element is still in the page.
		// After replacing the findings, drawFindings passes in what it noted beforehand.
		const { panel, bar } = this;
		const { isReadOnly, isBusy, notice, hasList } = panel;
		this.message.textContent = messageOf(isReadOnly, notice, hasList);
		this.phase.textContent = statusText(panel.status);
		const { done, total } = panel.progress;
		// Without a total, taking the value away makes the bar indeterminate. With one, done is
		// capped, so 12 of 10 reads as 10 of 10.
		if (total) {
			bar.max = total;
			bar.value = Math.min(done, total);
		} else bar.removeAttribute('value');
		this.figures.textContent = total
			? _('%1 of %2')
					.replace('%1', String(Math.min(done, total)))
					.replace('%2', String(total))
			: '';
		this.fixAll.hidden = !panel.fixableCount;
		// Has to be set before the summary's visibility is worked out below, which reads this
		// text.
		this.total.textContent = totalText(panel);
		this.showOptions();
		this.scan.hidden = isBusy || isReadOnly;
		this.status.hidden = !isBusy || isReadOnly;
		this.options.hidden = isReadOnly;
		this.findings.hidden = isReadOnly || !hasList;
		this.summary.hidden = isBusy || isReadOnly || !(panel.fixableCount || this.total.textContent);
		// A disabled fieldset disables every form control inside it, so the buttons of the rows
		// need no handling of their own.
		this.fields.disabled = this.findings.disabled = isBusy;
		// Comes last, because keepFocus judges by what has just been hidden or disabled.
		if (hadFocus) this.keepFocus();
	}

	/** Nobody is left on a button that can't be used now. */
	private keepFocus(): void {
		const { activeElement } = document;
		// Removing a focused element leaves the focus on the body, so that counts as lost, like an
		// element that is hidden or disabled.
		const isLost = !activeElement?.checkVisibility() || activeElement.matches(':disabled, body');
		// During a run the focus only goes to the stop button. The place noted in nextFocus is
		// kept until the run is over.
		if (this.panel.isBusy) {
			if (isLost) this.stop.focus();
			return;
		}
		if (!isLost) return;
		const next = this.nextFocus && document.getElementById(this.nextFocus);
		// If the noted button is not there any more, or none was noted, the scan button takes the
		// focus.
		(next || this.scan).focus();
		this.nextFocus = undefined;
	}

	// --- Findings

	drawFindings(): void {
		// The focus has to be read before the old findings are replaced, since it is lost together
		// with them.
		const { activeElement } = document;
		const hadFocus = this.element.contains(activeElement);
		const focused = this.findings.contains(activeElement) && activeElement?.id;
		const tools = cleanupTools().map(({ id, title, checks }) => (
			<section id={`cleanup-tool-${id}`}>
				<h3>{title}</h3>
				{checks.map(({ category, name }) => this.makeCheck(category, name))}
			</section>
		));
		this.findings.replaceChildren(...(tools as HTMLElement[]));
		// Ids are made from categories and row ids, so the same finding can be found again in the
		// new markup. If it is gone, the update below looks for another place.
		if (focused) document.getElementById(focused)?.focus();
		this.update(hadFocus);
	}

	private makeCheck(category: CleanupCategory, name: string): HTMLElement {
		const rows = this.panel.rowsOf(category);
		if (!rows.length) {
			// No rows can mean that nothing was found or that nobody looked, and the scanned set
			// tells which.
			const state = this.panel.scanned.has(category) ? _('None') : _('Not checked');
			return (
				<div class="cleanup-line">
					<span>{name}</span>
					<span class="cleanup-secondary">{state}</span>
				</div>
			) as HTMLElement;
		}
		const group = (
			<details
				open={!this.folded.has(category)}
				onToggle={() => {
					// The toggle event comes after the change, so open already holds the new
					// state.
					if (group.open) this.folded.delete(category);
					else this.folded.add(category);
				}}
			>
				<summary id={`cleanup-check-${category}`}>
					{name}
					<span class="cleanup-secondary">{String(rows.length)}</span>
				</summary>
				<ul>{rows.map((row) => this.makeRow(row))}</ul>
			</details>
		) as HTMLDetailsElement;
		return group;
	}

	private makeRow(row: CleanupRow): HTMLElement {
		const { panel } = this;
		const text = rowText(row);
		const detail = rowDetail(row);
		const isNote = row.category === 'notes';
		const fix = () => {
			// Worked out before the request, while the row is still in the list. With fixable rows
			// 4, 7 and 9, fixing 7 notes the button of 9. After the last row the id matches no
			// element, and keepFocus falls back to the scan button.
			const ids = panel.fixableRows.map(({ id }) => id);
			this.nextFocus = `cleanup-row-${ids[ids.indexOf(row.id) + 1]}-fix`;
			panel.fix(row.id);
		};
		// The replacement is a function so that a dollar sign in the name of a master slide is not
		// read as a pattern.
		const label = (isNote ? _('Remove %1') : _('Fix %1')).replace('%1', () => text);
		return (
			<li class={`cleanup-row ${panel.gone.has(row.id) ? 'cleanup-row-gone' : ''}`}>
				<div class="cleanup-row-lines">
					{row.canGoTo ? (
						<button
							type="button"
							id={`cleanup-row-${row.id}`}
							class="ui-link"
							onClick={() => panel.goTo(row.id)}
						>
							{text}
						</button>
					) : (
						<span>{text}</span>
					)}
					{detail && <span class="cleanup-secondary">{detail}</span>}
				</div>
				{row.saving > 0 && <span class="cleanup-secondary">{savingText(row.saving)}</span>}
				{row.canFix && (
					<button
						type="button"
						id={`cleanup-row-${row.id}-fix`}
						class="ui-pushbutton"
						aria-label={label}
						onClick={fix}
					>
						{isNote ? _('Remove') : _('Fix')}
					</button>
				)}
			</li>
		) as HTMLElement;
	}
}

/**
 * The read-only message goes before any notice. The hint to scan shows only while there is neither
 * a notice nor a list, and with a list and no notice the text is empty.
 */
function messageOf(isReadOnly: boolean, notice: string, hasList: boolean): string {
	if (isReadOnly) return _('This document cannot be changed here, so there is nothing to clean up.');
	if (notice || hasList) return notice;
	return _(
		'Scan to find what makes this presentation large, such as big images, hidden slides and unused master slides.',
	);
}
