/** Spin buttons and scroll bars: they hold a whole number. */

import type { FormControl } from '../../protocol/vectors/formControls';
import { rangeOf, thumbLength, thumbStart } from './elements';
import type { FormControlLayer } from './VectorFormControlLayer';

/**
 * Each control keeps its value in a local variable and feeds it through _moveTo, so quick steps
 * add up without waiting for the server.
 */
export const values = {
	/** Gives the value from which the next step goes on: the engine may not have answered by then. */
	_moveTo(this: FormControlLayer, id: number, model: FormControl, wanted: number, from: number): number {
		const { min, max } = rangeOf(model);
		// First held within the bounds, then rounded with halves going up: with a maximum of 6, 7
		// becomes 6, and 3.5 becomes 4.
		const value = Math.floor(Math.min(max, Math.max(min, wanted)) + 0.5);
		// A step that is stopped by a bound changes nothing and isn't sent.
		if (value !== from) this._send(id, 'value', value);
		return value;
	},

	_makeSpinButton(this: FormControlLayer, id: number, wrapper: HTMLElement, model: FormControl): void {
		const { vertical, disabled, readOnly } = model;
		const element = wrapper.firstElementChild as HTMLElement;
		const [first, second] = element.children;
		// Without a second arrow the element isn't built as expected and gets no behaviour.
		if (disabled || readOnly || !second) return;
		const { step, ...range } = rangeOf(model);
		let { value } = range;
		const go = (by: number) => {
			// The result replaces the local value, bounds included. From 3 with a step of 2 and a
			// maximum of 6 it goes to 5 and then to 6.
			value = this._moveTo(id, model, value + by, value);
			element.ariaValueNow = String(value);
		};
		takeKeys(element, 'spinbutton', model, (key) => {
			// For the keys the direction of the control doesn't matter: up and right raise the
			// value, down and left lower it.
			if (key === 'ArrowUp' || key === 'ArrowRight') go(step);
			else if (key === 'ArrowDown' || key === 'ArrowLeft') go(-step);
			else return false;
			return true;
		});
		// Upright, the first arrow is the one that raises; lying, it is the one that lowers.
		first.addEventListener('click', () => go(vertical ? step : -step));
		second.addEventListener('click', () => go(vertical ? -step : step));
	},

	_makeScrollBar(this: FormControlLayer, id: number, wrapper: HTMLElement, model: FormControl): void {
		const { vertical, disabled, readOnly, visible } = model;
		const element = wrapper.firstElementChild as HTMLElement;
		const [before, track, after] = element.children;
		const thumb = track?.firstElementChild as HTMLElement | null;
		if (disabled || readOnly || !after || !thumb) return;
		const { min, max, step, ...range } = rangeOf(model);
		let { value } = range;
		// Without a page step or a visible amount, a page is a tenth of the range but at least 1:
		// 10 for 0 to 100, and 1 for 0 to 7.
		const pageStep = model.pageStep ?? visible ?? Math.max(1, (max - min) / 10);
		const side = vertical ? 'top' : 'left';
		// Places the thumb by the value that _moveTo gives back, not by the wanted one, so it
		// stays within the track and shows whole numbers.
		const go = (wanted: number) => {
			value = this._moveTo(id, model, wanted, value);
			element.ariaValueNow = String(value);
			thumb.style[side] = `${thumbStart(model, value)}%`;
		};
		takeKeys(element, 'scrollbar', model, (key) => {
			if (key === 'ArrowDown' || key === 'ArrowRight') go(value + step);
			else if (key === 'ArrowUp' || key === 'ArrowLeft') go(value - step);
			else if (key === 'PageDown') go(value + pageStep);
			else if (key === 'PageUp') go(value - pageStep);
			else if (key === 'Home') go(min);
			else if (key === 'End') go(max);
			else return false;
			return true;
		});
		element.ariaOrientation = vertical ? 'vertical' : 'horizontal';
		before.addEventListener('click', () => go(value - step));
		after.addEventListener('click', () => go(value + step));

		const along = ({ clientX, clientY }: MouseEvent) => (vertical ? clientY : clientX);
		const extentOf = (part: Element) => {
			const { top, left, width, height } = part.getBoundingClientRect();
			return vertical ? { start: top, length: height } : { start: left, length: width };
		};
		track.addEventListener('click', (event) => {
			// Clicks on the thumb bubble up to the track, and would turn a page after a drag.
			if (event.target === thumb) return;
			const { start, length } = extentOf(thumb);
			// Behind the end of the thumb goes forward, anything else back.
			go(along(event as MouseEvent) > start + length ? value + pageStep : value - pageStep);
		});

		thumb.addEventListener('pointerdown', (press) => {
			press.preventDefault();
			press.stopPropagation();
			const [whole, part] = [extentOf(track), extentOf(thumb)];
			// A thumb as long as its track leaves no room to move; 1 avoids a division by zero.
			const travel = whole.length - part.length || 1;
			// Where the thumb was taken hold of, so that it doesn't jump to the pointer.
			const grab = along(press) - part.start;
			let share = (part.start - whole.start) / travel;
			// Repeats the sum of the starting share exactly, so a press without a movement
			// compares as equal and sends nothing.
			const isMoved = () => share !== (part.start - whole.start) / travel;
			// The moves keep coming when the pointer leaves the narrow bar.
			thumb.setPointerCapture(press.pointerId);
			const drag = new AbortController();
			const { signal } = drag;
			const onMove = (event: PointerEvent) => {
				// With a track of 200 from 100 on, a thumb of 20 and a grab of 5, a pointer at 195
				// gives (195 - 5 - 100) / 180, which is 0.5.
				share = Math.min(1, Math.max(0, (along(event) - grab - whole.start) / travel));
				// The start of the thumb runs over what its own length leaves free: half way with
				// a thumb of 10% is 45%.
				thumb.style[side] = `${share * (100 - thumbLength(model))}%`;
			};
			const onEnd = () => {
				drag.abort();
				// The value goes out once, at the end of the drag. Half way from 0 to 7 is 3.5,
				// which is sent as 4, and the thumb settles at the place of the whole number.
				if (isMoved()) go(min + share * (max - min));
			};
			thumb.addEventListener('pointermove', onMove, { signal });
			thumb.addEventListener('pointerup', onEnd, { signal });
			// A drag that the browser breaks off ends like a finished one, at the last place
			// reached.
			thumb.addEventListener('pointercancel', onEnd, { signal });
		});
	},
};

/** Without a pointer, too. */
function takeKeys(
	element: HTMLElement,
	role: 'spinbutton' | 'scrollbar',
	model: FormControl,
	take: (key: string) => boolean,
): void {
	const { min, max, value } = rangeOf(model);
	element.classList.add('vector-form-value');
	element.role = role;
	// Can be focused by script, while the Tab key is handled by the layer.
	element.tabIndex = -1;
	element.ariaValueMin = String(min);
	element.ariaValueMax = String(max);
	element.ariaValueNow = String(value);
	element.addEventListener('keydown', (event) => {
		if (event.ctrlKey || event.altKey || event.metaKey) return;
		// Just the keys that take has used lose their default, such as scrolling; the others go
		// on.
		if (take(event.key)) event.preventDefault();
	});
}
