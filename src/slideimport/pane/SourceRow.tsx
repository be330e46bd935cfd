/** A source in the import pane: how it stands with it, and below that its slides, or why there are none. */

import { QFUtil } from '../../app/QFUtil';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import { SlideImportSession } from '../sources/SlideImportSession';
import type { SlideImportSource } from '../sources/SlideImportSource';
import { fill } from './fill';
import { setChildren, showText } from './inPlace';
import type { SlideImportPane } from './SlideImportPane';
import { SlideList } from './SlideList';
import { openSourceMenu } from './sourceMenu';

/**
 * Makes an empty span for update() to fill: text('count') has the class
 * "slide-import-source-count".
 */
const text = (name: string) => (<span class={`slide-import-source-${name}`} />) as HTMLElement;

/**
 * Shows one source as a list item: a row of buttons, and below it a panel with either the slides
 * or a message. PaneScreen makes it once per source and calls update() while the row is shown.
 * That writes the header from the pane's answers about the source and fills the panel only if it
 * is expanded. The SlideList and the message element are both kept while the other one is on show.
 */
export class SourceRow {
	/** Once it has been asked for. */
	slides?: SlideList;
	readonly element: HTMLElement;
	readonly main: HTMLElement;
	private readonly name = text('name');
	private readonly count = text('count');
	private readonly picked = text('picked');
	private readonly badge = text('badge');
	/**
	 * Tells screen readers why a source is degraded: the main button points to it through
	 * aria-describedby.
	 */
	private readonly why = (<span class="visuallyhidden" />) as HTMLElement;
	private readonly keep: HTMLElement;
	private readonly menu: HTMLElement;
	private readonly panel: HTMLElement;
	private readonly message = (<div class="slide-import-panel-message" />) as HTMLElement;
	private shownMessage = '';

	constructor(
		private readonly pane: SlideImportPane,
		private readonly source: SlideImportSource,
	) {
		// Read once, so they must stay the same for as long as the row lives.
		const { id, key, persistentLink } = source;
		this.why.id = `slide-import-why-${id}`;
		// Made before the main button, whose aria-controls takes the panel's id.
		this.panel = (
			<section id={`slide-import-panel-${id}`} class="slide-import-source-panel" data-source-id={id} />
		) as HTMLElement;
		this.main = (
			<button
				type="button"
				class="slide-import-source-main"
				aria-controls={this.panel.id}
				onClick={() => pane.toggleSource(source)}
			>
				<span class="slide-import-source-chevron" aria-hidden="true" />
				{this.name}
				<span class="slide-import-source-details">
					{this.count}
					{this.picked}
					{this.badge}
				</span>
			</button>
		) as HTMLElement;
		this.keep = (
			<button
				type="button"
				class="slide-import-source-keep"
				onClick={() => {
					const state = pane.keepState(source);
					// The state is asked for at the click. "offered" passes true and starts
					// keeping; a source that is kept already passes false. A linked one can't be
					// changed, and as its button is only marked as disabled, the click has to be
					// ignored here.
					if (state !== 'linked') SlideImportSession.keepRemoteLink(persistentLink, state === 'offered');
				}}
			>
				{this.icon('lc_keepsource.svg')}
			</button>
		) as HTMLElement;
		this.menu = (
			<button
				type="button"
				class="slide-import-source-menu"
				aria-haspopup="menu"
				onClick={() => openSourceMenu(pane, source, this.menu)}
			>
				{this.icon('lc_menuoverflow.svg')}
			</button>
		) as HTMLElement;
		this.element = (
			<li class="slide-import-source" data-key={key}>
				<div class="slide-import-source-row">
					{this.main}
					{this.why}
					{this.keep}
					{this.menu}
				</div>
				{this.panel}
			</li>
		) as HTMLElement;
	}

	/**
	 * The empty alt hides the picture from screen readers; the name comes from the button's own
	 * label.
	 */
	private icon(name: string): HTMLElement {
		const image = (<img alt="" />) as HTMLElement;
		QFUtil.setImage(image, name, this.pane.map);
		return image;
	}

	/**
	 * The header is refreshed even while the row is folded, as it stays in sight.
	 */
	update(): void {
		const { pane, source, element, main, why } = this;
		const { name, state, expanded, slides } = source;
		const isActive = pane.isActive(source);
		element.classList.toggle('expanded', expanded);
		element.classList.toggle('active', isActive);
		element.dataset.state = state;
		main.ariaExpanded = String(expanded);
		showText(this.name, name);
		showText(this.count, pane.slideCountText(source));
		// The insert button counts those of the active source.
		const picks = isActive ? 0 : (pane.picks.get(source.key)?.size ?? 0);
		// With 3 picked in a source that isn't active, this reads "3 picked"; with none it is
		// empty.
		showText(this.picked, picks ? fill(_('{0} picked'), picks) : '');
		const { kind, label } = pane.sourceBadge(source);
		this.badge.className = `slide-import-source-badge ${kind}`;
		showText(this.badge, label);

		const isDegraded = pane.degraded(source);
		showText(why, isDegraded ? pane.sourceMessage(source) : '');
		// The reference goes away along with the message, so that the button isn't described by an
		// empty element.
		if (isDegraded) main.setAttribute('aria-describedby', why.id);
		else main.removeAttribute('aria-describedby');
		this.updateKeepButton();
		this.menu.hidden = state === 'missing';
		this.menu.ariaLabel = fill(_('Actions for {0}'), name);

		this.panel.ariaLabel = name;
		this.panel.hidden = !expanded;
		// A folded panel keeps what it had. The next update after it is expanded brings it up to
		// date.
		if (!expanded) return;
		if (slides.length) {
			// Built when slides are first to be shown, then kept, so that folding and unfolding
			// doesn't draw the pictures again.
			this.slides ??= new SlideList(pane, source);
			this.slides.update();
			setChildren(this.panel, [this.slides.element]);
		} else {
			this.updateMessage();
			setChildren(this.panel, [this.message]);
		}
	}

	private updateKeepButton(): void {
		const { keep } = this;
		// "none" hides the button, "offered" shows it unpressed, and whatever else shows it
		// pressed. "linked" is also marked as disabled, yet it can still take the focus, so its
		// explanation can be read.
		const state = this.pane.keepState(this.source);
		const linked = _('Kept in this presentation because it is linked');
		keep.hidden = state === 'none';
		keep.classList.toggle('kept', state !== 'offered');
		keep.ariaPressed = String(state !== 'offered');
		keep.ariaDisabled = String(state === 'linked');
		keep.ariaLabel = fill(_('Keep {0} in this presentation'), this.source.name);
		keep.dataset.vexatip = state === 'linked' ? linked : _('Keep in this presentation');
		keep.ariaDescription =
			state === 'linked' ? linked : _('Anyone who opens this presentation will find it under Slide sources.');
	}

	/** What was pressed there may be gone then. The keyboard goes on at the source. */
	private updateMessage(): void {
		const { pane, source, message } = this;
		const text = pane.sourceMessage(source);
		const actions = pane.sourceRecovery(source);
		const shown = [text, ...actions.map((action) => action.text)].join('\n');
		// Rebuilding would take the focus from a button in the message. Only texts are compared,
		// so an action with the same text must still do the same thing: the earlier run stays
		// attached.
		if (shown === this.shownMessage) return;
		this.shownMessage = shown;
		// Has to be asked before the old buttons are replaced.
		const hadFocus = message.contains(document.activeElement);
		message.replaceChildren(
			<p>{text}</p>,
			<div class="slide-import-panel-actions">
				{actions.map(({ text, run }) => (
					<button type="button" class="ui-pushbutton slide-import-panel-action" onClick={run}>
						{text}
					</button>
				))}
			</div>,
		);
		if (hadFocus) this.main.focus();
	}

	/** Names that are cut off show whole as a tooltip. */
	nameWhatIsCut(): void {
		const { name } = this;
		// The text is cut if it needs more room than it has, say 240 pixels in 180. This needs a
		// finished layout, so PaneScreen calls it after its update. Once the name fits again, the
		// tooltip goes.
		if (name.scrollWidth > name.clientWidth) name.dataset.vexatip = name.textContent;
		else delete name.dataset.vexatip;
	}
}
