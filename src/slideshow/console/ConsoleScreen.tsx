/** What the console's window shows. All of it is made once, and then changed in place. */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import type { PresenterConsole } from './PresenterConsole';
import { ShowTime } from './ShowTime';
import './console.css';

/** A press makes the notes so much larger or smaller. */
const NOTES_STEP = 1.2;

/**
 * The constructor builds the page once through the `make` methods; later only `showPlace`,
 * `tellTime` and the owner change it. The owner finds the slides, the notes and some buttons by
 * their ids, so an id changed here has to change there too.
 */
export class ConsoleScreen {
	readonly element: HTMLElement;
	/**
	 * Runs from the moment the screen is made, without waiting for a press.
	 */
	private readonly time = new ShowTime();
	private readonly place = (<h1 aria-live="polite">{_('Slide Show')}</h1>) as HTMLElement;
	private readonly elapsed = (
		<span class="console-elapsed" role="timer" aria-label={_('Elapsed time')} />
	) as HTMLElement;
	private readonly clock = (<span class="console-clock" />) as HTMLElement;
	/**
	 * Made in the constructor ahead of `element`, because `makeHead` puts it into the page.
	 */
	private readonly pause: HTMLElement;
	private readonly next = (<h2>{_('Next Slide')}</h2>) as HTMLElement;

	constructor(private readonly owner: PresenterConsole) {
		this.pause = button(_('Pause Timer'), () => {
			// Toggled first, since the label is chosen by the new state: a running timer that is
			// pressed becomes paused and the button then offers to resume.
			this.time.toggle();
			this.pause.textContent = this.time.isPaused ? _('Resume Timer') : _('Pause Timer');
			this.tellTime();
		});
		this.element = (
			<main class="presenter-console">
				{this.makeHead()}
				{this.makeCurrentSlide()}
				{this.makeNextSlide()}
				{this.makeNotes()}
				{this.makeButtons()}
			</main>
		) as HTMLElement;
		// A click leaves the keys to the slides.
		this.element.addEventListener('mousedown', (event) => {
			// Preventing `mousedown` keeps the focus from moving to the button, while its click
			// still comes. Otherwise Space would press the last clicked button again instead of
			// reaching the show. Buttons can still be reached with Tab.
			if ((event.target as Element).closest('button')) event.preventDefault();
		});
		// Fills both times at once; otherwise they would be empty until the owner's first beat, a
		// second later.
		this.tellTime();
	}

	private makeHead(): HTMLElement {
		const restart = () => {
			// A paused timer goes to zero and stays paused, so the label of the pause button
			// remains right.
			this.time.restart();
			this.tellTime();
		};
		return (
			<header class="console-head">
				{this.place}
				{this.elapsed}
				{this.pause}
				{button(_('Restart Timer'), restart)}
				{this.clock}
			</header>
		) as HTMLElement;
	}

	private makeCurrentSlide(): HTMLElement {
		// Sends fractions of the canvas, not pixels: a click 300 pixels in on a canvas 600 wide
		// gives 0.5. Both numbers are CSS pixels, so the canvas's own resolution has no part in
		// it.
		const click = ({ currentTarget, offsetX, offsetY }: MouseEvent & { currentTarget: HTMLElement }) =>
			this.owner._map.fire('presentercanvasclick', {
				relativeX: offsetX / currentTarget.clientWidth,
				relativeY: offsetY / currentTarget.clientHeight,
			});
		return (
			<section id="current-view" aria-label={_('Current Slide')}>
				<canvas id="current-slide" role="img" aria-label={_('Current Slide')} onClick={click} />
			</section>
		) as HTMLElement;
	}

	private makeNextSlide(): HTMLElement {
		return (
			<section id="next-view">
				{this.next}
				<img id="next-slide" alt="" />
			</section>
		) as HTMLElement;
	}

	private makeNotes(): HTMLElement {
		const { owner } = this;
		// Makes a handler for a factor. Larger and then smaller comes back to about the same size,
		// unless the owner's limits cut one of the steps short.
		const scale = (factor: number) => () => owner._scaleNotes(factor);
		// Starts at the owner's scale, which outlives the window, so a new console opens with the
		// size chosen last.
		const text = (
			<section
				id="notes-text"
				tabindex="0"
				aria-label={_('Notes')}
				style={`--notes-scale: ${owner._notesScale}`}
			/>
		);
		// The notes come right after the separator, which is also where the owner puts them back
		// after hiding them.
		return (
			<div class="console-notes">
				<div id="textScaler">
					{button(_('Smaller Notes'), scale(1 / NOTES_STEP))}
					{button(_('Larger Notes'), scale(NOTES_STEP))}
				</div>
				<div id="notes-separator" />
				{text}
			</div>
		) as HTMLElement;
	}

	private makeButtons(): HTMLElement {
		const { owner } = this;
		const { _slideShowNavigator: navigator } = owner._presenter;
		// The notes button starts as pressed because the notes are in the page at first. The one
		// for animations has no `aria-pressed`: its name changes instead.
		return (
			<footer class="console-buttons">
				{button(_('Previous'), () => navigator.stepBack())}
				{button(_('Next'), () => navigator.stepOn(), { class: 'ui-pushbutton console-next' })}
				{button(_('Disable Animations'), () => owner._onSkipTransitions(), { id: 'skip' })}
				{button(_('Notes'), (event) => owner._onToggleNotes(event), {
					id: 'notes',
					class: 'ui-pushbutton selected',
					'aria-pressed': 'true',
				})}
				{button(_('End Show'), () => navigator.quit(), { class: 'ui-pushbutton console-end' })}
			</footer>
		) as HTMLElement;
	}

	/** Where the show is. */
	showPlace(): void {
		const { _presenter: presenter } = this.owner;
		const index = presenter._slideShowNavigator.currentSlideIndex;
		// Before the first slide the heading keeps the text it was made with.
		if (index === undefined) return;
		const number = presenter.getVisibleIndex(index) + 1;
		// With placeholders a translation can put the two numbers in its own order.
		const place = _('Slide %1 of %2')
			.replace('%1', String(number))
			.replace('%2', String(presenter.getVisibleSlidesCount()));
		const isBehind = presenter._slideShowNavigator.isBehindSlides;
		setText(this.place, isBehind ? _('End of the presentation') : place);
		// A next index at or past the count means that none is left: with ten slides, 10 or more.
		const isLast = presenter.getNextVisibleSlide(index) >= presenter._getSlidesCount();
		setText(this.next, isLast ? _('No more slides') : _('Next Slide'));
	}

	tellTime(): void {
		this.elapsed.textContent = this.time.toString();
		this.clock.textContent = new Date().toLocaleTimeString(String.locale, { timeStyle: 'short' });
	}
}

/**
 * `props` is spread last, so a `class` given there replaces the default one and has to repeat
 * `ui-pushbutton`.
 */
function button(label: string, press: (event: MouseEvent) => void, props: object = {}): HTMLElement {
	return (
		<button type="button" class="ui-pushbutton" onClick={press} {...props}>
			{label}
		</button>
	) as HTMLElement;
}

/** Screen readers say again what is written again. */
function setText(element: HTMLElement, text: string): void {
	// The place is a live region, so writing the same text anew could have it announced again on
	// each update.
	if (element.textContent !== text) element.textContent = text;
}
