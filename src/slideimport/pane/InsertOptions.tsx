/** How picked slides are to come in: with their design, linked, and as a section if they are one. */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import { fill } from './fill';
import { showText } from './inPlace';
import type { SlideImportPane } from './SlideImportPane';

interface Choice {
	element: HTMLElement;
	input: HTMLInputElement;
	text: HTMLElement;
}

/**
 * The session holds what is chosen, and the inputs only mirror it: a change is written to the
 * session, and `update` sets the inputs from there.
 */
export class InsertOptions {
	readonly element: HTMLElement;
	private readonly summary = (<span class="slide-import-options-state" />) as HTMLElement;
	private readonly keepDesign: Choice;
	private readonly linkToSource: Choice;
	private readonly linkMode: HTMLElement;
	private readonly followSlide: Choice;
	private readonly followNumber: Choice;

	/** Only while the picked slides are a whole section. */
	readonly sectionChoice: HTMLElement;
	private readonly asSection: Choice;
	private readonly asSlides: Choice;
	private readonly note = (<span class="slide-import-section-choice-note" />) as HTMLElement;

	constructor(private readonly pane: SlideImportPane) {
		const { session } = pane;
		// Every choice stores its value before the screen is refreshed, so the refresh sees the
		// new one. `pane.screen` is read only at a change, so it needn't exist yet while this is
		// constructed.
		const choice = (type: string, group: string, key: string, text: string, set: (on: boolean) => void) =>
			makeChoice(type, `slide-import-${group}`, key, text, (on) => {
				set(on);
				pane.screen!.updateInsert();
			});
		this.keepDesign = choice('checkbox', 'options', 'keepdesign', _('Keep original design'), (on) =>
			session.setKeepDesign(on),
		);
		this.linkToSource = choice(
			'checkbox',
			'options',
			'linksource',
			_('Stay linked to the source file'),
			(on) => session.setLinkToSource(on),
		);
		// A radio button fires `change` only when it becomes checked, so these setters pass a
		// fixed value and need no `on`.
		this.followSlide = choice('radio', 'linkmode', 'slide', _('Follow the slide, wherever it moves'), () =>
			session.setLinkByPosition(false),
		);
		this.followNumber = choice('radio', 'linkmode', 'position', _('Follow the slide number'), () =>
			session.setLinkByPosition(true),
		);
		// Has to be set before the group below reads it for `aria-labelledby`.
		this.linkToSource.text.id = 'slide-import-linksource-label';
		this.linkMode = (
			<div class="slide-import-linkmode" role="radiogroup" aria-labelledby={this.linkToSource.text.id}>
				{this.followSlide.element}
				{this.followNumber.element}
			</div>
		) as HTMLElement;
		this.element = this.makeFoldable([this.keepDesign.element, this.linkToSource.element, this.linkMode]);

		// The label starts empty because it names the picked section; `update` fills it in.
		this.asSection = choice('radio', 'section-choice', 'section', '', () => session.setInsertAsSection(true));
		this.asSlides = choice('radio', 'section-choice', 'slides', _('Insert as separate slides'), () =>
			session.setInsertAsSection(false),
		);
		this.sectionChoice = (
			<div class="slide-import-section-choice" role="radiogroup" aria-label={_('How the section goes in')}>
				{this.asSection.element}
				{this.asSlides.element}
				{this.note}
			</div>
		) as HTMLElement;
	}

	/** Folded, it says in a line what is chosen. */
	private makeFoldable(contents: HTMLElement[]): HTMLElement {
		const { pane } = this;
		const body = (
			<div id="slide-import-options-body" class="slide-import-options-body">
				{contents}
			</div>
		) as HTMLElement;
		const toggle = (
			<button type="button" class="slide-import-options-summary" aria-controls={body.id}>
				<span class="slide-import-source-chevron" aria-hidden="true" />
				<span class="slide-import-options-name">{_('Options')}</span>
				{this.summary}
			</button>
		) as HTMLElement;
		// Whether it is open is kept in the pane, and both the body and the state told to screen
		// readers are derived from it, so they can't disagree.
		const show = () => {
			body.hidden = !pane.optionsOpen;
			toggle.ariaExpanded = String(pane.optionsOpen);
		};
		toggle.addEventListener('click', () => {
			pane.optionsOpen = !pane.optionsOpen;
			show();
		});
		// Brings a newly built element in line with what the pane already holds.
		show();
		return (
			<div class="slide-import-options">
				{toggle}
				{body}
			</div>
		) as HTMLElement;
	}

	/**
	 * Can be called at any time after construction: setting `checked` from code fires no `change`
	 * event, so nothing is written back to the session.
	 */
	update(): void {
		const { pane, linkToSource } = this;
		const { session } = pane;
		const { canLink, linkByPosition, insertAsSection } = session;
		showText(this.summary, pane.optionsSummary());
		this.keepDesign.input.checked = session.keepDesign;
		linkToSource.input.checked = session.linkToSource;
		// Only the input is disabled. Its tick still shows the session's setting, and the tip
		// below explains the case in which the file format is the reason.
		linkToSource.input.disabled = !canLink;
		if (session.formatKeepsLinks()) delete linkToSource.element.dataset.vexatip;
		else {
			linkToSource.element.dataset.vexatip = _('Not supported in PPTX, please save as ODP to use links');
		}
		this.linkMode.hidden = !pane.linksSlides();
		this.followSlide.input.checked = !linkByPosition;
		this.followNumber.input.checked = linkByPosition;

		const section = pane.pickedSection();
		this.sectionChoice.hidden = !section;
		// Without a whole section picked, the choice is hidden, and its old texts can stay until
		// the next section replaces them.
		if (!section) return;
		showText(this.asSection.text, fill(_('Insert as section "{0}"'), section.name));
		this.asSection.input.checked = insertAsSection;
		this.asSlides.input.checked = !insertAsSection;
		// Names the active source, or the session's file if no source is active.
		const note = fill(
			_('Linked to its section in {0}. Update Links brings in later changes.'),
			pane.activeSource()?.name ?? session.fileName,
		);
		// The note speaks of a linked section, so it is emptied as soon as the slides go in
		// separately or without links.
		showText(this.note, insertAsSection && pane.linksSlides() ? note : '');
	}
}

function makeChoice(
	type: string,
	name: string,
	key: string,
	label: string,
	onChange: (on: boolean) => void,
): Choice {
	// Radio buttons made with the same `name` form a group in which the browser keeps one checked.
	// The key sets their ids apart, as in `slide-import-linkmode-slide` and
	// `slide-import-linkmode-position`.
	const element = (
		<label class={`slide-import-${key}`}>
			<input type={type} id={`${name}-${key}`} name={name} />
			<span>{label}</span>
		</label>
	) as HTMLElement;
	// Relies on the order in the markup above: the input first, then the text.
	const [input, text] = element.children as unknown as [HTMLInputElement, HTMLElement];
	input.addEventListener('change', () => onChange(input.checked));
	return { element, input, text };
}
