/**
 * Where an arrow key leads on the screen, whatever the order in the document: rays go out from the element until
 * they meet something that can take the focus.
 */

/** CSS pixels. */
const STEP = 10;
const LONGEST_WAY = 60;

const directions: Record<string, [x: number, y: number]> = {
	ArrowRight: [STEP, 0],
	ArrowLeft: [-STEP, 0],
	ArrowDown: [0, STEP],
	ArrowUp: [0, -STEP],
};

export function FindNextElementInContainer(
	container: HTMLElement,
	current: HTMLElement,
	key: string,
): HTMLElement | null {
	const around = current.getBoundingClientRect();
	const [x, y] = [around.left + around.width / 2, around.top + around.height / 2];
	const [stepX, stepY] = directions[key] ?? [0, 0];
	return RayCastToNextElement(container, current, around, x, y, stepX, stepY, key === 'ArrowUp');
}

/** Three rays side by side, from the middle of the element and from its edges. */
export function RayCastToNextElement(
	container: HTMLElement,
	current: HTMLElement,
	{ left, right, top, bottom }: DOMRect,
	startX: number,
	startY: number,
	stepX: number,
	stepY: number,
	isMovingUp: boolean,
): HTMLElement | null {
	for (let step = 1; step <= LONGEST_WAY; step++) {
		const [x, y] = [startX + step * stepX, startY + step * stepY];
		const points = [[x, y]];
		if (stepX === 0) points.push([left, y], [right, y]);
		if (stepY === 0) points.push([x, top], [x, bottom]);
		for (const [pointX, pointY] of points) {
			const hit = document.elementFromPoint(pointX, pointY);
			const found = FindFocusableParent(container, current, hit, isMovingUp);
			if (found) return found;
		}
	}
	return null;
}

/** What can take the focus where a ray has met `start`: a button for the icon in it. */
export function FindFocusableParent(
	container: HTMLElement,
	current: HTMLElement,
	start: Element | null,
	isMovingUp: boolean,
): HTMLElement | null {
	for (let at = start as HTMLElement | null; at; at = at.parentElement) {
		// The tabs over a bar
		if (isMovingUp && at.tagName === 'NAV') return at;
		if (at.tabIndex === -1 || at.tagName === 'A') continue;
		const isNext = container.contains(at) && !current.contains(at) && !at.hasAttribute('disabled');
		return isNext ? at : null;
	}
	return null;
}
