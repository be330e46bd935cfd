/** Leads from place to place on the page, and says beside each what it is for. Loaded when somebody asks for it. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import { type Stop, stops } from './stops';
import './tour.css';

/**
 * Only the current stop's element has this CSS anchor name, so the name always leads to one place.
 */
const ANCHOR = '--tour-stop';

/**
 * Closes the running tour; undefined when there is none.
 */
let end: (() => void) | undefined;

export function startTour(): void {
	end?.();
	const places = stops.filter(({ selector }) => {
		const place = placeOf(selector);
		// An element without children is passed over too, since there would be nothing to explain.
		// The choice is made once, at the start.
		return place?.checkVisibility() && place.childElementCount > 0;
	});
	if (places.length) showTour(places);
}

const placeOf = (selector: string) => document.querySelector<HTMLElement>(selector);

function showTour(places: Stop[]): void {
	let at = 0;
	// One abort removes both listeners on the document.
	const ending = new AbortController();
	const title = <h2 id="tour-title">{places[0].title}</h2>;
	const text = <p id="tour-text" />;
	const progress = <span class="tour-progress" />;
	// `go` and `close` are declared further down, which works because they are called only on a
	// click.
	const back = <Button text={_('Back')} onClick={() => go(at - 1)} />;
	const next = <Button text={_('Next')} onClick={() => (at < places.length - 1 ? go(at + 1) : close())} />;
	const closeButton = (
		<button type="button" class="tour-close" aria-label={_('Close')} onClick={() => close()} />
	);
	const card = (
		<div class="tour-card" role="dialog" aria-labelledby="tour-title" aria-describedby="tour-text">
			{closeButton}
			<div aria-live="polite">
				{title}
				{text}
			</div>
			<div class="tour-buttons">
				{progress}
				{back}
				{next}
			</div>
		</div>
	);
	const frame = <div class="tour-frame" />;

	// The old place must lose its anchor name before `at` changes, since `leave` finds it by `at`.
	// With four places, 0 shows "1 of 4" without Back, and 3 turns Next into Done.
	const go = (to: number) => {
		leave();
		at = to;
		placeOf(places[at].selector)?.style.setProperty('anchor-name', ANCHOR);
		title.textContent = places[at].title;
		text.textContent = places[at].text;
		progress.textContent = _('%1 of %2')
			.replace('%1', String(at + 1))
			.replace('%2', String(places.length));
		back.hidden = at === 0;
		next.textContent = at < places.length - 1 ? _('Next') : _('Done');
		// Focus moves to Next when the card doesn't have it yet, and when Back, perhaps just
		// pressed, has been hidden.
		if (!card.contains(document.activeElement) || back.hidden) next.focus();
	};
	// The element may have gone since the start; then there is nothing to undo.
	const leave = () => placeOf(places[at].selector)?.style.removeProperty('anchor-name');
	const close = () => {
		// Asked before the card is removed, because removal takes the focus away with it.
		const hadFocus = card.contains(document.activeElement);
		ending.abort();
		end = undefined;
		leave();
		frame.remove();
		card.remove();
		if (hadFocus) app.map.focus();
	};

	card.addEventListener('keydown', (event) => {
		// Its keys are not the document's.
		event.stopPropagation();
		if (event.key === 'Escape') close();
	});
	// Whoever goes to work again needs no tour.
	const { signal } = ending;
	// The event isn't stopped, so the key or press that ends the tour still does its work.
	const endBeside = ({ target }: Event) => {
		if (!card.contains(target as Node)) close();
	};
	// Capturing hears the event before an element on the page can stop it.
	document.addEventListener('keydown', endBeside, { capture: true, signal });
	document.addEventListener('pointerdown', endBeside, { capture: true, signal });

	end = close;
	// The card must be in the document before `go`, or Next couldn't take the focus.
	document.body.append(frame, card);
	go(0);
}

function Button({ text, onClick }: { text: string; onClick: () => void }): HTMLElement {
	return (
		<button type="button" class="vexa-modal-button" onClick={onClick}>
			{text}
		</button>
	);
}
