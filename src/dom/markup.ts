/**
 * Markup in `.tsx` files. It compiles into calls of `h`, which makes the page's real elements at once; to
 * change a view, make it again or edit its elements. Import `h`, and `Fragment` for groups without an
 * element of their own.
 */

import type { Child, Elements, Props } from './markupTypes';

/** All other names make HTML elements. */
const svgNames = [
	'svg',
	'path',
	'g',
	'circle',
	'rect',
	'line',
	'polyline',
	'polygon',
	'ellipse',
	'text',
	'tspan',
	'defs',
	'use',
	'symbol',
	'mask',
	'clipPath',
	'linearGradient',
	'radialGradient',
	'stop',
	'pattern',
	'filter',
	'foreignObject',
	'animate',
	'animateMotion',
	'animateTransform',
	'mpath',
	'set',
] as const;

export type SvgName = (typeof svgNames)[number];

const isSvg: ReadonlySet<string> = new Set(svgNames);

/** `tag` is the name of an element, or a component: a function that gets the props and the children. */
export function h<Tag extends keyof HTMLElementTagNameMap>(
	tag: Tag,
	props?: Props<HTMLElementTagNameMap[Tag]> | null,
	...children: Child[]
): HTMLElementTagNameMap[Tag];
export function h<Tag extends SvgName>(
	tag: Tag,
	props?: Props<SVGElementTagNameMap[Tag]> | null,
	...children: Child[]
): SVGElementTagNameMap[Tag];
export function h<Given extends object, Result>(
	component: (props: Given) => Result,
	props?: Omit<Given, 'children'> | null,
	...children: Child[]
): Result;
export function h(
	tag: string | ((props: never) => unknown),
	props?: object | null,
	...children: Child[]
): unknown {
	if (typeof tag === 'function') return (tag as (props: object) => unknown)({ ...props, children });
	const element = isSvg.has(tag)
		? document.createElementNS('http://www.w3.org/2000/svg', tag)
		: document.createElement(tag);
	for (const name in props) setProp(element, name, (props as Record<string, unknown>)[name]);
	append(element, children);
	return element;
}

/** What `<>…</>` makes. It is empty once it has been put on the page. */
export function Fragment({ children }: { children?: Child }): DocumentFragment {
	const fragment = document.createDocumentFragment();
	append(fragment, children);
	return fragment;
}

function setProp(element: HTMLElement | SVGElement, name: string, value: unknown): void {
	if (value === undefined || value === null || value === false || name === 'children') return;
	if (name === 'class' || name === 'className') {
		element.setAttribute('class', String(value));
	} else if (name === 'style' && typeof value === 'object') {
		Object.assign(element.style, value);
	} else if (name === 'ref' && typeof value === 'function') {
		value(element);
	} else if (name === 'dangerouslySetInnerHTML') {
		element.innerHTML = (value as { __html: string }).__html;
	} else if (typeof value === 'function' && name.length > 2 && name.startsWith('on')) {
		element.addEventListener(name.slice(2).toLowerCase(), value as EventListener);
	} else {
		element.setAttribute(name, value === true ? '' : String(value));
	}
}

function append(parent: Node, child: Child): void {
	if (child === undefined || child === null || typeof child === 'boolean') return;
	if (Array.isArray(child)) for (const member of child) append(parent, member);
	else parent.appendChild(child instanceof Node ? child : document.createTextNode(String(child)));
}

/** Where the compiler looks up what markup may hold. */
export declare namespace h {
	namespace JSX {
		/**
		 * All markup has one type for the compiler. It is wrong for SVG elements and groups: where those are more
		 * to you than a node, call `h` itself, which gives the exact type.
		 */
		type Element = HTMLElement;
		// biome-ignore lint/suspicious/noExplicitAny: components choose their own props.
		type ElementType = keyof Elements | ((props: any) => unknown);
		type IntrinsicElements = { [Tag in keyof Elements]: Props<Elements[Tag]> };
		interface ElementChildrenAttribute {
			children: unknown;
		}
	}
}
