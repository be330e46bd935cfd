/** The edge of a pane, by which people size it: with the pointer, or the arrows. */

/** By which the keys move it, in CSS pixels. */
const KEY_STEP = 16;

interface Sizing {
	label: string;
	/** The edge of a column moves across, that of a pane below another one up and down. */
	moves: 'across' | 'down';
	/** Whether the pane is before the edge, and so grows to the right or down. */
	isBefore: boolean;
	/** In CSS pixels. */
	size(): number;
	setSize(size: number): void;
	/** Once it stays. */
	store(): void;
}

export function addMovingEdge(edge: HTMLElement, sizing: Sizing): void {
	const { label, moves, isBefore, size, setSize, store } = sizing;
	const sign = () => (isBefore ? 1 : -1) * (moves === 'across' && document.dir === 'rtl' ? -1 : 1);
	const placeOf = ({ clientX, clientY }: PointerEvent) => (moves === 'across' ? clientX : clientY);
	const set = (wanted: number) => {
		setSize(wanted);
		edge.ariaValueNow = String(Math.round(size()));
	};
	edge.role = 'separator';
	edge.tabIndex = 0;
	edge.ariaLabel = label;
	edge.ariaOrientation = moves === 'across' ? 'vertical' : 'horizontal';
	edge.ariaValueNow = String(Math.round(size()));
	edge.addEventListener('pointerdown', (event) => {
		if (event.button !== 0) return;
		event.preventDefault();
		const [start, before] = [placeOf(event), size()];
		const dragging = new AbortController();
		const { signal } = dragging;
		edge.setPointerCapture(event.pointerId);
		edge.addEventListener('pointermove', (moved) => set(before + sign() * (placeOf(moved) - start)), {
			signal,
		});
		const end = () => {
			dragging.abort();
			store();
		};
		for (const name of ['pointerup', 'pointercancel']) edge.addEventListener(name, end, { signal });
	});
	const keys: Record<string, number> =
		moves === 'across' ? { ArrowLeft: -1, ArrowRight: 1 } : { ArrowUp: -1, ArrowDown: 1 };
	edge.addEventListener('keydown', (event) => {
		const step = keys[event.key];
		if (!step) return;
		event.preventDefault();
		set(size() + sign() * step * KEY_STEP);
		store();
	});
}
