/**
 * The elements of form controls, made of what the engine says of them. They are drawn as pictures, and lie over the page
 * to be worked with. What a picture has to keep of their look stands on the elements themselves.
 */

import { _ } from '../../core/translate';
import { Fragment, h } from '../../dom/markup';
import type { Child } from '../../dom/markupTypes';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { FormControl, FormControlKind } from '../../protocol/vectors/formControls';
import { applyLook } from './look';
import './formControls.css';

/** At zoom one. */
export const twipsPerPixel = 15;

const arrows = { up: '▴', down: '▾', left: '◂', right: '▸' };

const FRAME = '1px solid var(--color-border-input-dark)';
const row = { display: 'flex', flexDirection: 'row' };
const column = { display: 'flex', flexDirection: 'column' };

/** In CSS pixels at zoom one; nothing where the engine doesn't say where the control is. */
export function sizeOf({ matrix }: FormControl): { width: number; height: number } | undefined {
	// The lengths of the matrix's two axes give the size in twips, so a turned control keeps its
	// own width and height. 1500 twips become 100 pixels. 7 twips would round to 0 and are raised
	// to 1, so a very thin control still has an extent.
	const toPage = Matrix2D.fromArray(matrix);
	if (!toPage) return undefined;
	const pixels = (twips: number) => Math.max(1, Math.round(twips / twipsPerPixel));
	return { width: pixels(toPage.lengthOfXAxis()), height: pixels(toPage.lengthOfYAxis()) };
}

/**
 * Picks the maker by kind. A missing kind, or one without an entry in the map, becomes a push
 * button. The size is set after the look, so the width and height from the matrix win; without a
 * usable matrix the element keeps what its own styles give it.
 */
export function makeElement(model: FormControl): HTMLElement {
	const element = (makers.get(model.kind) ?? pushButton)(model);
	applyLook(element, model);
	const size = sizeOf(model);
	if (size) Object.assign(element.style, { width: `${size.width}px`, height: `${size.height}px` });
	return element;
}

type Maker = (model: FormControl) => HTMLElement;

/**
 * A list box that drops down is drawn as a field showing its selected entry, otherwise as an open
 * list. The navigation bar is wrapped so that it gets no argument: its parameter is a set of
 * styles, and the model would be spread into them.
 */
const makers = new Map<FormControlKind | undefined, Maker>([
	['checkBox', (model) => box(model, 'checkbox', 'checkbutton')],
	['optionButton', (model) => box(model, 'radio', 'radiobutton')],
	['label', label],
	['groupBox', groupBox],
	['textBox', typedField],
	['formattedField', typedField],
	['numericField', typedField],
	['currencyField', typedField],
	['dateField', typedField],
	['timeField', typedField],
	['patternField', typedField],
	['comboBox', typedField],
	['fileSelection', fileSelection],
	['listBox', (model) => (model.dropdown ? field(model, firstSelected(model)) : list(model))],
	['imageButton', () => <div class="jsdialog" style={{ border: FRAME }} />],
	['imageControl', () => <div class="jsdialog" style={{ border: FRAME }} />],
	['scrollBar', scrollBar],
	['spinButton', spinButton],
	['tableControl', table],
	['navigationBar', () => navigationBar()],
]);

function pushButton({ label = '' }: FormControl): HTMLElement {
	return (
		<button type="button" class="ui-pushbutton jsdialog">
			<span>{label}</span>
		</button>
	);
}

/**
 * Just a state of 1 sets the check mark. Any other number, or no state, leaves the input
 * unchecked.
 */
function box({ label = '', state }: FormControl, type: string, name: string): HTMLElement {
	return (
		<div class={`${name} jsdialog`}>
			<input type={type} checked={state === 1} />
			{h('label', null, label)}
		</div>
	);
}

function label({ label = '' }: FormControl): HTMLElement {
	return (
		<div class="jsdialog ui-text" style={{ display: 'block', background: 'transparent' }}>
			{label}
		</div>
	);
}

function groupBox({ label = '' }: FormControl): HTMLElement {
	const frame = { margin: '0', padding: '0 4px', border: FRAME, borderRadius: 'var(--border-radius)' };
	return (
		<fieldset class="jsdialog" style={frame}>
			<legend style={{ padding: '0 2px' }}>{label}</legend>
		</fieldset>
	);
}

// --- Fields

function arrow(text: string, grows = false): HTMLElement {
	// An arrow that grows shares the free room evenly with its neighbours; the others keep the
	// size of their text. Without the minimum height of zero, two arrows above each other could
	// not shrink below their text and would stick out of a low field.
	const style = {
		display: 'flex',
		flex: grows ? '1 1 0' : 'none',
		alignItems: 'center',
		justifyContent: 'center',
		boxSizing: 'border-box',
		minWidth: '1.2em',
		minHeight: '0',
		padding: '0 2px',
		border: FRAME,
		background: 'var(--color-background-dark)',
		color: 'var(--color-text-dark)',
	};
	return (
		<div class="vector-form-arrow" style={style} aria-hidden="true">
			{text}
		</div>
	);
}

/**
 * The order of the children is relied on when the field is made typable: the text comes first,
 * then the arrow that opens, then the column with up before down. The code there finds them by
 * place within the ui-edit box, so a new child in between would shift them.
 */
function field({ multiLine, dropdown, spin }: FormControl, text = ''): HTMLElement {
	// Growing and stretching matter where the field stands in a row with something else, as in the
	// file selection: there it takes the width that the button leaves.
	const outside = {
		...row,
		alignItems: multiLine ? 'flex-start' : 'center',
		alignSelf: 'stretch',
		flexGrow: '1',
		maxHeight: 'none',
		padding: '0',
		overflow: 'hidden',
	};
	const inside = {
		flexGrow: '1',
		padding: '0 4px',
		overflow: 'hidden',
		whiteSpace: multiLine ? 'pre-wrap' : 'nowrap',
	};
	return (
		<div class="jsdialog ui-edit" style={outside}>
			<div style={inside}>{text}</div>
			{dropdown && arrow(arrows.down)}
			{spin && (
				<div style={{ ...column, alignSelf: 'stretch' }}>
					{arrow(arrows.up, true)}
					{arrow(arrows.down, true)}
				</div>
			)}
		</div>
	);
}

function typedField(model: FormControl): HTMLElement {
	return field(model, model.text);
}

function fileSelection(model: FormControl): HTMLElement {
	return (
		<div class="jsdialog" style={{ ...row, alignItems: 'stretch', gap: '0' }}>
			{typedField(model)}
			<button type="button" class="ui-pushbutton jsdialog">
				{_('Browse...')}
			</button>
		</div>
	);
}

// --- Lists

function firstSelected({ items = [], selected = [] }: FormControl): string | undefined {
	// The first in the order of the selection, not the topmost: with the entries a, b, c and the
	// selection 2, 0 it is c. An empty selection or an index beyond the entries gives undefined,
	// which the field shows as empty text.
	return items[selected[0]];
}

function list({ items = [], selected = [] }: FormControl): HTMLElement {
	// Entries that don't fit into the height are cut off, as the picture has no scroll bar of its
	// own.
	const style = { display: 'block', height: '100%', padding: '0', overflow: 'hidden' };
	const element = (
		<div class="jsdialog ui-listbox" style={style}>
			{items.map((item) => (
				<div style={{ padding: '0 4px' }}>{item}</div>
			))}
		</div>
	);
	// Works on the finished children, since each item has made exactly one of them and their
	// places are the indices that the selection uses.
	showSelected(element, selected);
	return element;
}

/** In the entries of a list. */
export function showSelected(list: HTMLElement, selected: readonly number[]): void {
	for (const [index, entry] of ([...list.children] as HTMLElement[]).entries()) {
		const isSelected = selected.includes(index);
		// Empty strings take the inline colours away again, so the same call also clears entries
		// that are no longer selected. The selected state for assistive technology is written just
		// on entries with the role of an option, which the list made above doesn't give them.
		entry.style.background = isSelected ? 'var(--color-primary)' : '';
		entry.style.color = isSelected ? 'var(--color-primary-text)' : '';
		if (entry.role === 'option') entry.ariaSelected = String(isSelected);
	}
}

// --- What holds a number

/** The values of a scroll bar or a spin button, with what the engine leaves out. */
export function rangeOf({ min = 0, max = 100, value = min, step = 1 }: FormControl) {
	// A default steps in where a value is undefined. The value falls back to the minimum, so a
	// model with nothing but a minimum of 5 gives 5 to 100, standing at 5, with steps of 1.
	return { min, max, value, step };
}

/** Which part of the track the thumb takes, in percent. */
export function thumbLength(model: FormControl): number {
	const { min, max } = rangeOf(model);
	// At least 1, so that equal or reversed limits cause no division by zero further down.
	const range = Math.max(1, max - min);
	// Without a visible amount a tenth of the range is taken. For 0 to 100 that is 10, and the
	// thumb takes 10 / 110, about 9.1 percent. The amount is kept between 1 and the range, so the
	// thumb takes at most half of the track.
	const visible = Math.min(range, Math.max(1, model.visible ?? range / 10));
	return (visible / (range + visible)) * 100;
}

/** In percent of the track. */
export function thumbStart(model: FormControl, value = rangeOf(model).value): number {
	const { min, max } = rangeOf(model);
	// Values outside the limits are held at the ends. The position is then spread over what the
	// thumb leaves free: the value 50 of 0 to 100 starts at 0.5 * 90.9, about 45.5 percent, and at
	// the maximum the thumb ends exactly at the end of the track.
	const position = Math.min(1, Math.max(0, (value - min) / Math.max(1, max - min)));
	return position * (100 - thumbLength(model));
}

function scrollBar(model: FormControl): HTMLElement {
	const { vertical } = model;
	const [start, length] = [`${thumbStart(model)}%`, `${thumbLength(model)}%`];
	const thumb = {
		position: 'absolute',
		background: 'var(--color-border-input-dark)',
		borderRadius: '2px',
		...(vertical
			? { left: '2px', right: '2px', top: start, height: length }
			: { top: '2px', bottom: '2px', left: start, width: length }),
	};
	// The relative position makes the thumb's percentages count from the track alone, without the
	// arrows at both ends.
	const track = { position: 'relative', flexGrow: '1', background: 'var(--color-background-dark)' };
	return (
		<div class="jsdialog" style={vertical ? column : row}>
			{arrow(vertical ? arrows.up : arrows.left)}
			<div style={track}>
				<div class="vector-form-thumb" style={thumb} />
			</div>
			{arrow(vertical ? arrows.down : arrows.right)}
		</div>
	);
}

/**
 * Both arrows grow, so each takes half of the control.
 */
function spinButton({ vertical }: FormControl): HTMLElement {
	return (
		<div class="jsdialog" style={vertical ? column : row}>
			{arrow(vertical ? arrows.up : arrows.left, true)}
			{arrow(vertical ? arrows.down : arrows.right, true)}
		</div>
	);
}

// --- Tables of records, which there are none of here

const smallField = { width: '3em', height: '80%', maxHeight: 'none', padding: '0' };

/**
 * The given styles are spread last and win over those of the bar, which lets a table fit it in as
 * a low strip at its foot.
 */
function navigationBar(compact: object = {}): HTMLElement {
	const style = {
		...row,
		alignItems: 'center',
		gap: '4px',
		padding: '0 4px',
		background: 'var(--color-background-lighter)',
		opacity: '0.5',
		...compact,
	};
	// The texts below are handed to the arrow maker one by one. Passed straight to map, it would
	// take the index as its second argument, and every arrow but the first would grow.
	const { left, right } = arrows;
	return (
		// biome-ignore lint/a11y/useSemanticElements: it looks like the other controls
		<div class="jsdialog" style={style} role="group" aria-disabled="true">
			<span>{_('Record')}</span>
			<div class="jsdialog ui-edit" style={smallField} />
			<span>{_('of')}</span>
			<div class="jsdialog ui-edit" style={smallField} />
			{[`|${left}`, left, right, `${right}|`, `${right}*`].map((text) => arrow(text))}
		</div>
	);
}

function table({ columns = [] }: FormControl): HTMLElement {
	// Without columns one nameless column stands in, so that the table still has a cell beside the
	// narrow one at the start of each row.
	const names = columns.length ? columns : [''];
	const cell = { height: '1.2em', padding: '0 4px', border: FRAME, fontWeight: 'normal', textAlign: 'left' };
	const dark = { background: 'var(--color-background-dark)' };
	const light = { background: 'var(--color-background-lighter)' };
	// Makes new cells on each call, once for the heading and once for the empty row, because an
	// element can stand in just one place.
	const cells = (make: (name: string) => Child) => <>{names.map(make)}</>;
	return (
		<div class="jsdialog" style={{ ...column, ...light, border: FRAME }}>
			<table style={{ flexGrow: '1', width: '100%', borderCollapse: 'collapse' }}>
				<tr style={dark}>
					<td style={{ ...cell, width: '1.5em' }} />
					{cells((name) => (name ? <th style={cell}>{name}</th> : <td style={cell} />))}
				</tr>
				<tr style={{ height: '100%' }}>
					<td style={{ ...cell, ...dark }}>
						<span aria-hidden="true">{arrows.right}</span>
					</td>
					{cells(() => (
						<td style={{ ...cell, ...light }} />
					))}
				</tr>
			</table>
			{navigationBar({ flexGrow: '0', height: '1.5em' })}
		</div>
	);
}
