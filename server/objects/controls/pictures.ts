/** Paints form controls into tiles and files, as they look on the page of who fills them in. */

import { Matrix2D } from '../../../src/geometry/Matrix2D';
import type { FormControl } from '../../../src/protocol/vectors/formControls';
import { type Context, keepState } from '../../../src/vector/canvases';
import { view } from '../../../src/vector/colors/VectorColors';
import { imageScaleMode, textColorOf } from '../../../src/vector/text/formControls';
import { fontOf } from '../../layout/fonts';
import { Mark } from '../../text/TextModel';
import { DARK_GROUND } from '../../tiles/darkGround';
import { imageOf } from '../graphics';

/**
 * An inch has 1440 twips and 96 CSS pixels.
 */
const TWIPS_PER_PIXEL = 15;
const TWIPS_PER_POINT = 20;

const light = {
	frame: '#7d858f',
	field: '#ffffff',
	bar: '#e4e7eb',
	text: '#23272e',
	chosen: '#1f6feb',
	onChosen: '#ffffff',
};
const dark = {
	frame: '#8a929e',
	field: '#30343a',
	bar: '#1b1e22',
	text: '#e4e7eb',
	chosen: '#6aa6ff',
	onChosen: '#10141a',
};

/** CSS pixels within the control. */
interface Box {
	x: number;
	y: number;
	width: number;
	height: number;
}

/**
 * The same box, smaller by `by` on each of its four sides. One narrower than twice that gets a
 * negative size, which fill() raises to zero.
 */
const around = ({ x, y, width, height }: Box, by: number): Box => ({
	x: x + by,
	y: y + by,
	width: width - 2 * by,
	height: height - 2 * by,
});

/**
 * The matrix takes the unit square to the control's place on the page, in twips. Scaling by one
 * over the size in pixels lets the painter count in CSS pixels from the control's own corner: axes
 * of 3000 and 1500 twips make a box of 200 by 100.
 */
export function drawControl(context: Context, model: FormControl): void {
	const matrix = Matrix2D.fromArray(model.matrix);
	const [width, height] = matrix
		? [matrix.lengthOfXAxis() / TWIPS_PER_PIXEL, matrix.lengthOfYAxis() / TWIPS_PER_PIXEL]
		: [0, 0];
	// Without a size there is nothing to see, and the scale below would divide by zero.
	if (!matrix || !width || !height) return;
	keepState(context, () => {
		context.transform(...matrix.toArray());
		context.scale(1 / width, 1 / height);
		context.beginPath();
		context.rect(0, 0, width, height);
		// Rows of a long list and pictures larger than the control end at its edge.
		context.clip();
		// Multiplied, so that an opacity already set on the context still counts.
		if (model.disabled) context.globalAlpha *= 0.5;
		new Painter(context, model).draw({ x: 0, y: 0, width, height });
	});
}

class Painter {
	private readonly colors = view.background?.() === DARK_GROUND ? dark : light;
	private readonly size: number;

	constructor(
		private readonly context: Context,
		private readonly model: FormControl,
	) {
		// Heights of fonts are in points: 12 become 12 * 20 / 15 = 16 pixels. None, or zero, gives
		// 14.
		const { height, bold, italic } = model.font ?? {};
		this.size = height ? (height * TWIPS_PER_POINT) / TWIPS_PER_PIXEL : 14;
		// As on the page, where this machine has such a font.
		const font = fontOf((bold ? Mark.bold : 0) | (italic ? Mark.italic : 0), this.size);
		// In a CSS font, style and weight have to stand before the size. The generic family is put
		// in right behind the size, ahead of the families that fontOf() names.
		const cut = `${italic ? 'italic ' : ''}${bold ? 'bold ' : ''}`;
		context.font = cut + font.replace('px ', 'px sans-serif, ');
		context.textBaseline = 'middle';
	}

	draw(box: Box): void {
		const { model, colors } = this;
		const { kind, label = '', text = '', items = [], selected = [], vertical } = model;
		const middle = box.y + box.height / 2;
		switch (kind) {
			case 'checkBox':
			case 'optionButton':
				// The mark is 13 pixels high around the middle line: in a control of 20 it starts
				// at 3.5. The label begins at 17, which leaves a gap of 4.
				this.mark({ x: 0, y: middle - 6.5, width: 13, height: 13 }, kind === 'optionButton');
				this.write(label, { ...box, x: 17, width: box.width - 17 }, model.align);
				return;
			case 'label':
				this.write(label, { ...box, height: Math.min(box.height, this.size * 1.4) });
				return;
			case 'groupBox':
				this.group(box, label);
				return;
			case 'listBox':
				// A closed list shows just its first chosen item, and stays empty where none is
				// chosen.
				if (model.dropdown) this.field(box, items[selected[0]] ?? '');
				else this.list(box, items, selected);
				return;
			case 'imageButton':
			case 'imageControl':
				this.picture(box);
				this.frame(box);
				return;
			case 'scrollBar':
			case 'spinButton':
				this.bar(box, vertical ?? false);
				return;
			case 'tableControl':
				this.fill(box, colors.field);
				this.table(box);
				return;
			case 'navigationBar':
				this.fill(box, colors.field);
				this.frame(box);
				this.write('|◂  ◂  ▸  ▸|', box, 1);
				return;
			case 'textBox':
			case 'formattedField':
			case 'numericField':
			case 'currencyField':
			case 'dateField':
			case 'timeField':
			case 'patternField':
			case 'comboBox':
			case 'fileSelection':
				this.field(box, text);
				return;
			// Kinds not named above are drawn as a push button, with the label in the middle
			// unless the model aligns it.
			default:
				this.fill(box, model.background ?? colors.field);
				this.frame(box);
				this.write(label, box, model.align ?? 1);
		}
	}

	private field(box: Box, text: string): void {
		const { dropdown, spin, multiLine } = this.model;
		this.fill(box, this.model.background ?? this.colors.field);
		let right = box.width;
		// Each call takes 18 pixels from the right edge and shares the height among its signs. Of
		// 100 pixels, spin buttons take 82 to 100 and the dropdown 64 to 82, so the text has to
		// wait for both: it gets 64 - 8 = 56 from x = 4.
		const button = (...signs: string[]) => {
			right -= 18;
			const height = box.height / signs.length;
			for (const [i, sign] of signs.entries()) {
				this.arrow({ x: right, y: i * height, width: 18, height }, sign);
			}
		};
		if (spin) button('▴', '▾');
		if (dropdown) button('▾');
		const lines = multiLine ? text.split('\n') : [text];
		const height = multiLine ? this.size * 1.4 : box.height;
		for (const [i, line] of lines.entries()) {
			this.write(line, { x: 4, y: i * height, width: right - 8, height });
		}
		// Comes last, as the fills of the field and its buttons would cover it.
		this.frame(box);
	}

	/** The frame is open where its title stands. */
	private group(box: Box, title: string): void {
		const { context, size } = this;
		// The upper line of the frame runs through the middle of the title, whose row is 1.4 times
		// the font size. The gap is 4 pixels wider than the title, 2 on each side.
		const [top, width] = [size * 0.7, context.measureText(title).width + 4];
		keepState(context, () => {
			context.beginPath();
			context.rect(0, 0, box.width, box.height);
			if (title) context.rect(5, 0, width, size * 1.4);
			// By the even-odd rule the title's rectangle, lying within the outer one, counts as
			// outside. So the frame isn't drawn there, and whatever is behind the control stays
			// visible.
			context.clip('evenodd');
			this.frame({ ...box, y: top, height: box.height - top });
		});
		this.write(title, { x: 7, y: 0, width: box.width - 14, height: size * 1.4 });
	}

	private list(box: Box, items: readonly string[], selected: readonly number[]): void {
		this.fill(box, this.model.background ?? this.colors.field);
		const height = this.size * 1.4;
		// Rows start at the first item and aren't scrolled. Those below the control fall to the
		// clip of drawControl().
		for (const [i, item] of items.entries()) {
			const row = { x: 0, y: i * height, width: box.width, height };
			const isChosen = selected.includes(i);
			if (isChosen) this.fill(row, this.colors.chosen);
			// Undefined lets write() take its default color.
			this.write(item, { ...row, x: 4 }, 0, isChosen ? this.colors.onChosen : undefined);
		}
		this.frame(box);
	}

	/**
	 * A scroll bar 200 pixels long, from 0 to 100 with value 50, has buttons of 18 and a track of
	 * 164. With 10 visible the thumb is 164 * 10 / 110, about 14.9 pixels, and starts at about
	 * 92.5, so it stands in the middle. The buttons of a spin button take half each and leave no
	 * track, hence no thumb.
	 */
	private bar(box: Box, vertical: boolean): void {
		const { kind, min = 0, max = 100, value = min } = this.model;
		const length = vertical ? box.height : box.width;
		const button = kind === 'spinButton' ? length / 2 : Math.min(18, length / 2);
		const part = (from: number, to: number): Box =>
			vertical
				? { x: 0, y: from, width: box.width, height: to - from }
				: { x: from, y: 0, width: to - from, height: box.height };
		this.fill(box, this.colors.bar);
		// At least 1, as the position is divided by it and both ends may be equal.
		const range = Math.max(1, max - min);
		const visible = Math.min(range, Math.max(1, this.model.visible ?? range / 10));
		const track = length - 2 * button;
		const thumb = (track * visible) / (range + visible);
		// A value beyond the ends leaves the thumb at the end of its track.
		const start = button + (track - thumb) * Math.min(1, Math.max(0, (value - min) / range));
		if (track > 0) this.fill(around(part(start, start + thumb), 2), this.colors.frame);
		this.arrow(part(0, button), vertical ? '▴' : '◂');
		this.arrow(part(length - button, length), vertical ? '▾' : '▸');
	}

	private table(box: Box): void {
		const columns = this.model.columns?.length ? this.model.columns : [''];
		const height = this.size * 1.4;
		this.fill({ ...box, height }, this.colors.bar);
		// The first 21 pixels stay free at the left and the columns share the rest: 221 pixels
		// with four columns give 50 each. A table without columns gets a nameless one.
		const width = (box.width - 21) / columns.length;
		for (const [i, name] of columns.entries()) {
			const cell = { x: 21 + i * width, y: 0, width, height };
			this.frame({ ...cell, height: box.height });
			this.write(name, around(cell, 4));
		}
		this.frame({ ...box, height });
		this.frame(box);
	}

	private picture(box: Box): void {
		const { checksum } = this.model;
		const image = checksum === undefined ? undefined : imageOf(checksum);
		if (!image) return;
		const mode = imageScaleMode(this.model);
		// Mode 1 fits the picture in and keeps its proportions: 400 by 100 in a box of 200 by 100
		// is halved to 200 by 50 and starts at y = 25. Mode 0 keeps the picture's own size, others
		// stretch it to the box.
		const scale = mode === 1 ? Math.min(box.width / image.width, box.height / image.height) : 1;
		const [width, height] =
			mode === 0 || mode === 1 ? [image.width * scale, image.height * scale] : [box.width, box.height];
		const [x, y] = [(box.width - width) / 2, (box.height - height) / 2];
		this.context.drawImage(image as never, x, y, width, height);
	}

	private mark(box: Box, isRound: boolean): void {
		const { context, colors } = this;
		const isChecked = this.model.state === 1;
		// Half a pixel inwards, so that a line of width 1 stays within the box.
		const { x, y, width, height } = around(box, 0.5);
		context.beginPath();
		context.roundRect(x, y, width, height, isRound ? width / 2 : 2);
		context.fillStyle = isChecked ? colors.chosen : colors.field;
		context.fill();
		context.strokeStyle = colors.frame;
		context.lineWidth = 1;
		context.stroke();
		if (!isChecked) return;
		context.beginPath();
		if (isRound) context.arc(x + width / 2, y + height / 2, 3, 0, Math.PI * 2);
		else {
			context.moveTo(x + 3, y + 6);
			context.lineTo(x + 5.5, y + 9);
			context.lineTo(x + 9.5, y + 3.5);
		}
		context.strokeStyle = context.fillStyle = colors.onChosen;
		context.lineWidth = 1.5;
		if (isRound) context.fill();
		else context.stroke();
	}

	private arrow(box: Box, sign: string): void {
		this.fill(box, this.colors.bar);
		this.frame(box);
		// Fonts of texts have no arrows.
		const { context } = this;
		const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
		// The direction in which the tip points; the base lies across it. For '▾' around 0, 0 the
		// tip is at 0, 2.5 and the base runs from 3.5, -2 to -3.5, -2.
		const [dx, dy] = { '▴': [0, -1], '▾': [0, 1], '◂': [-1, 0], '▸': [1, 0] }[sign] ?? [0, 0];
		context.beginPath();
		context.moveTo(x + dx * 2.5, y + dy * 2.5);
		context.lineTo(x - dx * 2 + dy * 3.5, y - dy * 2 + dx * 3.5);
		context.lineTo(x - dx * 2 - dy * 3.5, y - dy * 2 - dx * 3.5);
		context.fillStyle = this.colors.text;
		context.fill();
	}

	private write(
		text: string,
		box: Box,
		align = 0,
		color = textColorOf(this.model) ?? this.colors.text,
	): void {
		const { context } = this;
		const free = box.width - context.measureText(text).width;
		// `align` is 0 for left, 1 for the middle and 2 for right. Text wider than its box starts
		// at the left edge in each case, so its beginning stays readable.
		const x = box.x + Math.max(0, align === 1 ? free / 2 : align === 2 ? free : 0);
		keepState(context, () => {
			context.beginPath();
			context.rect(box.x, box.y, Math.max(0, box.width), box.height);
			context.clip();
			context.fillStyle = color;
			context.fillText(text, x, box.y + box.height / 2);
		});
	}

	private fill({ x, y, width, height }: Box, color: string): void {
		this.context.fillStyle = color;
		// A canvas fills a negative width to the other side, so it is cut to zero.
		this.context.fillRect(x, y, Math.max(0, width), Math.max(0, height));
	}

	private frame(box: Box): void {
		// Only an explicit 0 takes the lines away, those of buttons and table cells included. A
		// model without a border value has them.
		if (this.model.border === 0) return;
		const { x, y, width, height } = around(box, 0.5);
		this.context.strokeStyle = this.colors.frame;
		this.context.lineWidth = 1;
		this.context.strokeRect(x, y, width, height);
	}
}
