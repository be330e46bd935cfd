/**
 * A view onto something larger, which the engine scrolls in steps of its own. The page scrolls what it has, and the
 * engine hears of it: ten pixels are one of its steps.
 */

import { app } from '../../../core/app';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { widget } from '../builder/widgetTable';
import { part } from './frames';
import './scrolledWindow.css';

interface Adjustment {
	/** "always", "never", or whatever the style sheet says. */
	policy?: string;
	lower?: number;
	upper?: number;
	page_size?: number;
	value?: number;
}

export interface ScrolledWindowJSON extends WidgetJSON {
	vertical?: Adjustment;
	horizontal?: Adjustment;
	/** Only false counts: the engine's range has nothing to do with the content's size. */
	user_managed_scrolling?: boolean;
}

const STEP = 10;
const MARGIN = 15;
const REPORT_DELAY = 50;
const RETRY_DELAY = 100;
const NEVER: Adjustment = { policy: 'never' };

function scrolledWindow(parent: HTMLElement, data: ScrolledWindowJSON, builder: JSDialogBuilder): boolean {
	const { cssClass } = builder.options;
	const children = data.children ?? [];
	const element = builder._createIdentifiable('div', `ui-scrollwindow ${cssClass}`, parent, data);
	if (children.some(({ type }) => type === 'drawingarea')) {
		element.classList.add('has-ui-drawing-area');
		element.tabIndex = -1;
	}
	const content = part('div', `ui-scrollwindow-content ${cssClass}`, element);
	builder.build(content, children);
	if (!data.vertical && !data.horizontal) return false;

	const { vertical = NEVER, horizontal = NEVER } = data;
	element.style.overflowY = overflowOf(vertical);
	element.style.overflowX = overflowOf(horizontal);
	if (horizontal.policy === 'never') fitBetweenArrows(element, content, builder.signal);
	const steps = { y: stepsOf(vertical), x: stepsOf(horizontal) };
	const full = { height: element.scrollHeight, width: element.scrollWidth };
	const isManaged = data.user_managed_scrolling !== false;

	const stretch = (attempts: number) => {
		full.height = element.scrollHeight;
		full.width = element.scrollWidth;
		if (!full.height || !full.width) {
			if (attempts) setTimeout(() => stretch(attempts - 1), RETRY_DELAY);
			return;
		}
		if (vertical.policy !== 'never') {
			content.style.height = `${full.height + steps.y}px`;
			element.style.height = `${full.height + MARGIN}px`;
		}
		if (horizontal.policy !== 'never') {
			content.style.width = `${full.width + steps.x}px`;
			element.style.width = `${full.width + MARGIN}px`;
		}
		element.scrollTop = (vertical.value ?? 0) * STEP;
		element.scrollLeft = (horizontal.value ?? 0) * STEP;
	};
	if (isManaged) setTimeout(() => stretch(2));
	if (!steps.x && !steps.y) return false;

	let report: number | undefined;
	element.addEventListener('scroll', () => {
		const { scrollTop: y, scrollLeft: x } = element;
		if (isManaged) {
			// The content stays where it is on the screen; the engine sends what is to be seen there.
			Object.assign(content.style, {
				margin: `${y}px ${MARGIN}px ${MARGIN}px ${x}px`,
				height: `${full.height - y + steps.y}px`,
				width: `${full.width - x + steps.x}px`,
			});
		}
		app.timerRegistry.clearTimeout(report);
		report = app.timerRegistry.setTimeout(
			'scrolledwindow',
			() => {
				builder.callback('scrolledwindow', 'scrollv', element, Math.round(y / STEP), builder);
				builder.callback('scrolledwindow', 'scrollh', element, Math.round(x / STEP), builder);
			},
			REPORT_DELAY,
		);
	});
	return false;
}

function overflowOf({ policy }: Adjustment): string {
	return policy === 'never' ? 'hidden' : policy === 'always' ? 'scroll' : '';
}

function stepsOf({ policy, lower = 0, upper = 0, page_size = 0 }: Adjustment): number {
	return policy === 'never' ? 0 : Math.max((upper - lower - page_size) * STEP, 0);
}

/** Arrows on both sides give way to a scroll bar as soon as there is something to scroll. */
function fitBetweenArrows(element: HTMLElement, content: HTMLElement, signal: AbortSignal): void {
	content.style.width = 'max-content';
	content.style.minWidth = '100%';
	const observer = new ResizeObserver(() => {
		const arrows = [element.previousElementSibling, element.nextElementSibling] as (HTMLElement | null)[];
		if (!arrows.every(isArrow)) content.style.width = content.style.minWidth = '';
		else if (element.scrollWidth <= element.clientWidth) return;
		else {
			for (const arrow of arrows) arrow!.classList.add('hidden');
			element.style.overflowX = 'auto';
		}
		observer.disconnect();
	});
	observer.observe(content);
	signal.addEventListener('abort', () => observer.disconnect());
}

function isArrow(neighbour: HTMLElement | null): boolean {
	return neighbour?.childElementCount === 1 && neighbour.firstElementChild instanceof HTMLButtonElement;
}

export const scrollingWidgets = [widget('scrolledwindow', scrolledWindow)];
