/** Small operations on page elements, also known to extensions as `K.DomUtil`. */

import { Point } from '../geometry/Point';
import { DomEvent } from './DomEvent';

type Positioned = HTMLElement & { _tarnel_pos?: Point };

export const DomUtil = {
	get(id: string | HTMLElement): HTMLElement | null {
		return typeof id === 'string' ? document.getElementById(id) : id;
	},

	/** `className` may hold several classes. */
	create<Tag extends keyof HTMLElementTagNameMap>(
		tag: Tag,
		className?: string,
		parent?: Node,
	): HTMLElementTagNameMap[Tag] {
		const element = document.createElement(tag);
		if (className) element.className = className;
		parent?.appendChild(element);
		return element;
	},
	createWithId<Tag extends keyof HTMLElementTagNameMap>(
		tag: Tag,
		id: string,
		parent?: Node,
	): HTMLElementTagNameMap[Tag] {
		const element = DomUtil.create(tag, undefined, parent);
		element.id = id;
		return element;
	},
	remove(element: ChildNode): void {
		element.remove();
	},
	empty(element: ParentNode): void {
		element.replaceChildren();
	},
	removeChildNodes(element: ParentNode): void {
		element.replaceChildren();
	},

	addClass(element: Element, names: string): void {
		element.classList.add(...words(names));
	},
	removeClass(element: Element, names: string): void {
		element.classList.remove(...words(names));
	},
	hasClass(element: Element, name: string): boolean {
		return element.classList.contains(name);
	},

	setStyle(element: HTMLElement, property: string, value: string): void {
		element.style.setProperty(property, value);
	},
	/** The value in force, wherever it comes from. */
	getStyle(element: Element, property: string): string {
		return getComputedStyle(element).getPropertyValue(property);
	},
	setOpacity(element: HTMLElement, value: number): void {
		element.style.opacity = String(value);
	},
	/** The duration that a style variable of the page holds, in milliseconds. */
	getDurationMs(name: string): number {
		const value = DomUtil.getStyle(document.documentElement, name).trim();
		return (Number.parseFloat(value) || 0) * (value.endsWith('ms') ? 1 : 1000);
	},

	TRANSFORM_ORIGIN: 'transform-origin',

	/** Moves the element, in CSS pixels, from where its left and top of zero put it. */
	setPosition(element: HTMLElement, point: Point): void {
		(element as Positioned)._tarnel_pos = point;
		// Not `transform`, which scales and turns elements; and a move alone needs no new layout.
		element.style.translate = `${point.x}px ${point.y}px`;
	},
	getPosition(element: HTMLElement): Point {
		return (element as Positioned)._tarnel_pos ?? new Point(0, 0);
	},

	// While something is dragged, the browser must not drag or select on its own.
	disableImageDrag(): void {
		DomEvent.on(window, 'dragstart', DomEvent.preventDefault);
	},
	enableImageDrag(): void {
		DomEvent.off(window, 'dragstart', DomEvent.preventDefault);
	},
	disableTextSelection(): void {
		DomEvent.on(window, 'selectstart', DomEvent.preventDefault);
	},
	enableTextSelection(): void {
		DomEvent.off(window, 'selectstart', DomEvent.preventDefault);
	},

	/** An element that the mouse has pressed shows no focus outline until it loses the focus. */
	preventOutline(pressed: Element): void {
		const element = pressed.closest<HTMLElement>('[tabindex]');
		if (!element || element.style.outline === 'none') return;
		element.style.outline = 'none';
		element.addEventListener('blur', () => element.style.removeProperty('outline'), { once: true });
	},

	/** Lays the element out now, so that earlier styles are in force before later ones. */
	forceLayoutFlush(element: Element): void {
		element.getBoundingClientRect();
	},

	isPortrait(): boolean {
		return window.innerHeight > window.innerWidth;
	},
	/** Elements have the class "landscape" while the window is no taller than wide. */
	updateElementsOrientation(ids: string[]): void {
		for (const id of ids) document.getElementById(id)?.classList.toggle('landscape', !DomUtil.isPortrait());
	},
};

function words(names: string): string[] {
	return names.split(' ').filter(Boolean);
}
