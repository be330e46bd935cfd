/** A row of basic colours, and a row with tints of the one that is chosen: a small picker for any owner. */

import { _ } from '../../core/translate';
import { KeyboardRadioGroupNavigation } from '../jsdialog/focus/radioGroupNavigation';
import { part } from '../jsdialog/layout/frames';
import './tintPicker.css';

type SampleKind = 'BASIC_COLOR' | 'TINT';

const SELECTED_BASIC_COLOR = 'colors-container-selected-basic-color';

/**
 * Clicks in either row end in `_selectTintIndex`, which marks the tint, switches the checkbox off,
 * updates the large sample and tells the owner. A basic colour first replaces the tints, then
 * selects itself among them. Colours are kept with "#" and reported without it.
 */
export class ColorPicker {
	/** Of each basic colour, from dark to light. */
	static readonly TINTS = new Map(
		Object.entries({
			'#000000': '#000000 #434343 #666666 #888888 #bbbbbb #dddddd #eeeeee #ffffff',
			'#980000': '#5b0f00 #85200c #a61c00 #980000 #cc4125 #dd7e6b #e6b8af #ffffff',
			'#ff0000': '#660000 #990000 #cc0000 #ff0000 #e06666 #ea9999 #f4cccc #ffffff',
			'#ff9900': '#783f04 #b45f06 #e69138 #ff9900 #f6b26b #f9cb9c #fce5cd #ffffff',
			'#ffff00': '#7f6000 #bf9000 #f1c232 #ffff00 #ffd966 #ffe599 #fff2cc #ffffff',
			'#00ff00': '#274e13 #38761d #6aa84f #00ff00 #93c47d #b6d7a8 #d9ead3 #ffffff',
			'#00ffff': '#0c343d #134f5c #45818e #00ffff #76a5af #a2c4c9 #d0e0e3 #ffffff',
			'#0000ff': '#073763 #0b5394 #3d85c6 #0000ff #6fa8dc #9fc5e8 #cfe2f3 #ffffff',
			'#9900ff': '#20124d #351c75 #674ea7 #9900ff #8e7cc3 #b4a7d6 #d9d2e9 #ffffff',
			'#ff00ff': '#4c1130 #741b47 #a64d79 #ff00ff #c27ba0 #d5a6bd #ead1dc #ffffff',
		}).map(([color, tints]) => [color, tints.split(' ')]),
	);

	_selectedTintIndex = 0;
	_selectedColor = '#000000';
	private _basicColor = '#000000';
	private readonly _samples: Record<SampleKind, HTMLElement>;
	/**
	 * A single element for the whole row: appending it to another sample moves it there. Each tint
	 * has a mark of its own, which is shown or hidden.
	 */
	private readonly _basicColorSelectionMark = createMark();
	private readonly _selectedColorElement: HTMLElement;
	private readonly _pseudoColorControl: HTMLInputElement;

	/** `pseudoColor` is the name of the choice that is no colour, as "Automatic". It is reported as "transparent". */
	constructor(
		parent: HTMLElement,
		private readonly _selectionCallback: (color: string) => void,
		pseudoColor: string,
	) {
		const container = part('div', 'colors-container', parent);
		this._selectedColorElement = part('div', 'colors-container-selected-color', container);
		const label = part('label', 'colors-container-pseudo-color', container);
		this._pseudoColorControl = part('input', '', label);
		this._pseudoColorControl.type = 'checkbox';
		// Setting `checked` from code fires no change event, so `_updatePseudoColorControl` causes
		// no second report. When a person switches the box off, the last chosen colour is reported
		// again.
		this._pseudoColorControl.addEventListener('change', ({ target }) => {
			const isOn = (target as HTMLInputElement).checked;
			this._selectionCallback(isOn ? 'transparent' : this._selectedColor.slice(1));
		});
		label.append(pseudoColor);
		this._samples = {
			BASIC_COLOR: createRow(container, _('Colors'), (index) => this._selectBasicColor(index)),
			TINT: createRow(container, _('Tints'), (index) => this._selectTintIndex(index)),
		};
		this._samples.BASIC_COLOR.append(...[...ColorPicker.TINTS.keys()].map((color) => createSample(color)));
		this._showTints();
		// Marks the first colour directly, because `_selectBasicColor` would already call the
		// owner back during construction.
		this._selectSample(0, 'BASIC_COLOR');
		this._updateSelectedColorElement();
	}

	/**
	 * The order matters: the old mark is found through `_basicColor` before that changes, and
	 * `_showTints` reads the new value. Index 3 sets "#ff9900", shows its eight tints, finds it at
	 * 3 among them and reports "ff9900".
	 */
	private _selectBasicColor(index: number): void {
		const colors = [...ColorPicker.TINTS.keys()];
		this._unselectSample(colors.indexOf(this._basicColor), 'BASIC_COLOR');
		this._selectSample(index, 'BASIC_COLOR');
		this._basicColor = colors[index];
		this._showTints();
		// Relies on each list in `TINTS` containing its own key. Without it the index would be -1,
		// and there would be no colour to report.
		this._selectTintIndex(this._tints.indexOf(this._basicColor));
	}

	/**
	 * Reports every call, even if the same tint is chosen again.
	 */
	_selectTintIndex(index: number): void {
		this._updateSelectedSample(index);
		this._selectedColor = this._getColorCode(index);
		this._updatePseudoColorControl(false);
		this._updateSelectedColorElement();
		this._selectionCallback(this._selectedColor.slice(1));
	}

	private get _tints(): string[] {
		return ColorPicker.TINTS.get(this._basicColor)!;
	}

	private _showTints(): void {
		this._samples.TINT.replaceChildren(
			...this._tints.map((color) => {
				const sample = createSample(color);
				const mark = createMark();
				mark.hidden = true;
				sample.append(mark);
				return sample;
			}),
		);
	}

	/**
	 * Unselects first, so that choosing the same index again leaves it marked. After a change of
	 * basic colour the old index points into the new row, where clearing it does no harm.
	 */
	private _updateSelectedSample(index: number): void {
		this._unselectSample(this._selectedTintIndex, 'TINT');
		this._selectSample(index, 'TINT');
		this._selectedTintIndex = index;
	}

	private _getColorCode(index: number): string {
		return this._tints[index];
	}

	private _updatePseudoColorControl(isOn: boolean): void {
		this._pseudoColorControl.checked = isOn;
	}

	private _updateSelectedColorElement(): void {
		this._selectedColorElement.style.backgroundColor = this._selectedColor;
	}

	_getSampleElement(index: number, kind: SampleKind): HTMLElement | undefined {
		return this._samples[kind].children[index] as HTMLElement | undefined;
	}

	private _selectSample(index: number, kind: SampleKind): void {
		const sample = this._getSampleElement(index, kind);
		if (!sample) return;
		sample.ariaChecked = 'true';
		if (kind === 'BASIC_COLOR') {
			sample.append(this._basicColorSelectionMark);
			sample.classList.add(SELECTED_BASIC_COLOR);
		} else (sample.firstElementChild as HTMLElement).hidden = false;
	}

	private _unselectSample(index: number, kind: SampleKind): void {
		const sample = this._getSampleElement(index, kind);
		const mark = sample?.firstElementChild as HTMLElement | null | undefined;
		// A basic colour has a child only while it holds the shared mark, so unselecting any other
		// does nothing.
		if (!sample || !mark) return;
		sample.ariaChecked = 'false';
		if (kind === 'BASIC_COLOR') {
			mark.remove();
			sample.classList.remove(SELECTED_BASIC_COLOR);
		} else mark.hidden = true;
	}
}

function createRow(parent: HTMLElement, name: string, choose: (index: number) => void): HTMLElement {
	const row = part('div', 'colors-container-row', parent);
	row.role = 'radiogroup';
	row.ariaLabel = name;
	KeyboardRadioGroupNavigation(row);
	// A click may land on the mark inside a sample, hence `closest`; one between the samples finds
	// no button and is ignored. The position among the children is the index into the colours, so
	// the row must hold nothing but samples, in the order of `TINTS`.
	row.addEventListener('click', ({ target }) => {
		const sample = (target as Element).closest('button');
		if (sample) choose([...row.children].indexOf(sample));
	});
	return row;
}

function createSample(color: string): HTMLElement {
	const sample = document.createElement('button');
	sample.type = 'button';
	sample.role = 'radio';
	sample.className = 'colors-container-sample';
	sample.ariaChecked = 'false';
	sample.ariaLabel = color;
	sample.style.backgroundColor = color;
	return sample;
}

function createMark(): HTMLElement {
	const mark = document.createElement('span');
	mark.className = 'colors-container-mark';
	return mark;
}
