/** What may stand in markup. `h` in `markup.ts` makes page elements of it. */

import type { SvgName } from './markup';

/** Absent values, true and false leave no trace, so `{open && <p>…</p>}` works. */
export type Child = Node | string | number | boolean | null | undefined | readonly Child[];

/** False and absent values leave the attribute out; true sets it empty. */
type Value = string | number | boolean | null | undefined;

/** Spelt as in HTML and SVG, not as the members of elements are. */
type Attribute =
	| 'accept accesskey action allow alt autocomplete autofocus checked cols colspan controls'
	| 'dir disabled download enctype enterkeyhint for form height hidden href id inert inputmode label'
	| 'lang list loading loop max maxlength method min minlength multiple muted name open pattern placeholder'
	| 'popover popovertarget poster readonly rel required role rows rowspan sandbox scope selected size span'
	| 'src srcdoc start step tabindex target title translate type value width wrap'
	| 'attributeName begin clipPathUnits cx cy d dur dx dy fill from fx fy gradientTransform gradientUnits'
	| 'markerHeight markerWidth offset opacity pathLength patternTransform patternUnits points'
	| 'preserveAspectRatio r refX refY repeatCount rx ry stroke to transform values viewBox x x1 x2 y y1 y2';

type Words<Text> = Text extends `${infer Word} ${infer Rest}` ? Word | Words<Rest> : Text;

/** The first words of the names of events: "keydown" is heard by `onKeyDown`. */
type FirstWord =
	Words<'animation before composition context dbl drag focus key mouse pointer touch transition'>;

type ListenerName<Type extends string, First = FirstWord> = First extends string
	? Type extends `${First}${infer Rest}`
		? `on${Capitalize<First>}${Capitalize<Rest>}`
		: never
	: never;

type Listeners<Owner> = {
	[Type in keyof GlobalEventHandlersEventMap as [ListenerName<Type>] extends [never]
		? `on${Capitalize<Type>}`
		: ListenerName<Type>]?: (event: GlobalEventHandlersEventMap[Type] & { currentTarget: Owner }) => void;
};

type Style = { [Name in keyof CSSStyleDeclaration as Name extends string ? Name : never]?: string };

/** Their states are the texts "true" and "false": a bare `true` would set them empty, which says neither. */
type State =
	| 'contenteditable draggable spellcheck aria-atomic aria-busy aria-checked aria-current aria-disabled'
	| 'aria-expanded aria-haspopup aria-hidden aria-invalid aria-modal aria-multiline aria-multiselectable'
	| 'aria-pressed aria-readonly aria-required aria-selected';

interface OwnProps<Made> {
	class?: string | false | null;
	className?: string | false | null;
	/** Members are named as in `element.style`. */
	style?: string | Style | false | null;
	/** Gets the element before it has its children. */
	ref?: ((element: Made) => void) | false | null;
	/** Only for markup that has passed the sanitiser. */
	dangerouslySetInnerHTML?: { __html: string };
	children?: Child;
	[name: `${string}-${string}`]: Value;
}

export type Props<Made> = OwnProps<Made> &
	Listeners<Made> & { [Name in Words<Attribute>]?: Value } & { [Name in Words<State>]?: string | null };

export type Elements = HTMLElementTagNameMap & Pick<SVGElementTagNameMap, SvgName>;
