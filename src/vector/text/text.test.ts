/*
 * Draws small trees of primitives on a real canvas and checks what text is written, where, in
 * which font and colour. Each case goes through one helper, which makes a new canvas and renderer,
 * lets the case set the renderer up, and only then draws. It listens in on the canvas's text calls
 * and passes them on, so a case can look at the calls as well as at the pixels. Lines, shapes and
 * highlights make no such calls and are checked by single pixels. Fonts, paragraph collecting and
 * the store of measured widths are also asked directly.
 */
import { expect, test } from 'vitest';
import type { Primitive, RunPrimitive } from '../../protocol/vectors/primitives';
import { canvases } from '../canvases';
import { typeModules } from '../kinds';
import { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';
import { cssFont, resolveFontFamily } from './fonts';

/**
 * One call that writes text, not one run: a run may be written word by word, or several times for
 * its effects.
 */
interface Filled {
	text: string;
	/**
	 * As the canvas gives it back, in small letters: '#FFFFFF' is read as '#ffffff'.
	 */
	color: string;
	font: string;
	/** Pixels. */
	x: number;
	y: number;
	/** How much wider than high, and how far turned. */
	stretch: number;
	/**
	 * Whole degrees; 90 is text that runs down the page.
	 */
	angle: number;
}

/**
 * Gives back what it gets, but lets a literal have the fields of its own kind where a plain
 * primitive is wanted.
 */
const form = <Form extends Primitive>(primitive: Form): Primitive => primitive;
/**
 * The matrix scales by the font size and puts the baseline's start at (10, 50), so without changes
 * the run is drawn unstretched. Whoever changes the size has to change the matrix too.
 */
const run = (text: string, more: Partial<RunPrimitive> = {}): Primitive =>
	form<RunPrimitive>({
		type: 'textSimplePortion',
		text,
		fontSize: 20,
		familyname: 'sans-serif',
		matrix: [20, 0, 0, 20, 10, 50],
		...more,
	});

/** What a renderer writes, and the pixels on which it does. */
function drawn(primitives: Primitive[], set: (renderer: VectorPrimitiveRenderer) => void = () => {}) {
	const context = canvases.make(400, 200).getContext('2d')!;
	const filled: Filled[] = [];
	const fillText = context.fillText.bind(context);
	context.fillText = (text, x, y) => {
		const transform = context.getTransform();
		// The renderer may pass a position or move the canvas to it and write at 0, so only the
		// transformed point can be compared.
		const at = transform.transformPoint({ x, y });
		filled.push({
			text,
			color: String(context.fillStyle),
			font: context.font,
			x: Math.round(at.x * 10) / 10,
			y: Math.round(at.y * 10) / 10,
			stretch: Math.hypot(transform.a, transform.b) / Math.hypot(transform.c, transform.d),
			angle: Math.round((Math.atan2(transform.b, transform.a) * 180) / Math.PI),
		});
		// Without this nothing would be painted, and pixels of letters couldn't be checked.
		fillText(text, x, y);
	};
	const renderer = new VectorPrimitiveRenderer();
	set(renderer);
	for (const primitive of primitives) renderer.renderPrimitive(context, primitive);
	// Red, green, blue and alpha with commas between; '0,0,0,0' is where nothing has been drawn.
	const at = (x: number, y: number) => context.getImageData(x, y, 1, 1).data.join();
	return { filled, at, context, renderer };
}

test('the engine’s own font is the right cut already, any other is asked for it', () => {
	const bold: RunPrimitive = { type: '', fontId: 'f1', familyname: 'A "B\\"', italic: true, weight: 8 };
	expect(resolveFontFamily(bold, (id) => id === 'f1')).toBe('vecfont-f1');
	expect(resolveFontFamily(bold, () => false)).toBe('A "B\\"');
	expect(resolveFontFamily({ type: '' })).toBe('sans-serif');
	// Neither the slant nor the weight of 8 is asked for again, as the loaded font has them. Only
	// synthetic bold or an override makes it 700.
	expect(cssFont(bold, 'vecfont-f1')).toBe('normal 400 12px "vecfont-f1"');
	expect(cssFont({ ...bold, syntheticBold: true }, 'vecfont-f1')).toBe('normal 700 12px "vecfont-f1"');
	expect(cssFont(bold, 'vecfont-f1', { weight: 8 })).toBe('normal 700 12px "vecfont-f1"');
	expect(cssFont(bold, 'A "B\\"')).toBe('italic 700 12px "A \\"B\\\\\\""');
	expect(cssFont({ type: '', weight: 4 }, 'sans-serif')).toBe('normal 350 12px sans-serif');
	expect(cssFont({ type: '', weight: 11 }, 'B')).toBe('normal 400 12px "B"');
});

test('words stand where the engine has put them, and are as wide as there', () => {
	const whole = drawn([run('one two')]);
	expect(whole.filled).toMatchObject([{ text: 'one two', x: 10, y: 50, stretch: 1 }]);

	// The ends add up to 20, 40, 60, 100, 130, 160 and 190. The second word begins behind the
	// blank, at 10 + 100 = 110.
	const advances = [20, 20, 20, 40, 30, 30, 30];
	const { filled } = drawn([run('one two', { advances })]);
	expect(filled.map(({ text, x }) => [text, x])).toEqual([
		['one', 10],
		['two', 110],
	]);
	expect(filled[0].stretch).toBeGreaterThan(1.5);
	// Distances count from the right end now: the first word ends 60 from it, so its left is 10 +
	// 190 - 60 = 140, and the second one's is 10 + 190 - 190 = 10.
	const rightToLeft = drawn([run('one two', { advances, rtl: true })]).filled;
	expect(rightToLeft.map(({ text, x }) => [text, x])).toEqual([
		['one', 140],
		['two', 10],
	]);
});

test('large letters are as large as they should be, though no canvas has fonts of that size', () => {
	const { filled, at } = drawn([
		form({
			type: 'transform',
			matrix: [0.01, 0, 0, 0.01, 0, 0],
			children: [run('M', { fontSize: 15_000, matrix: [15_000, 0, 0, 15_000, 1000, 15_000] })],
		} as Primitive),
	]);
	// The font stops at 1000 and the matrix makes up for it: 15000 / 1000 * 0.01 = 0.15, so the
	// letter is as large as at 150 pixels. Its start is at 1000 * 0.01 = 10 and 15000 * 0.01 =
	// 150.
	expect(filled).toMatchObject([{ x: 10, y: 150, font: '1000px sans-serif' }]);
	expect(at(30, 60)).toBe('0,0,0,255');
});

test('each run has its own font, whatever has been drawn before it', () => {
	const [small, large] = ['small', 'large'].map((text, i) => {
		const fontSize = 10 + 10 * i;
		return run(text, { fontSize, matrix: [fontSize, 0, 0, fontSize, 10, 50] });
	});
	const moved = { type: 'transform', matrix: [1, 0, 0, 1, 5, 5], children: [large] } as Primitive;
	// The renderer doesn't set a font again that it believes is set. Runs of both sizes, some of
	// them in a transform, show whether that belief still holds after the canvas's state has
	// changed.
	const { filled } = drawn([
		{ type: 'textHierarchyBlock', children: [small, small, moved, large, small, moved, small] },
	]);
	const sizeOf = { small: '10px sans-serif', large: '20px sans-serif' };
	expect(filled.map(({ font }) => font)).toEqual(
		filled.map(({ text }) => sizeOf[text as keyof typeof sizeOf]),
	);
	// The comparison above would also hold if nothing had been written.
	expect(filled).toHaveLength(7);
});

test('in a line down the page some letters stand upright', () => {
	// The character beyond U+FFFF takes two UTF-16 units, the second with an advance of 0, so the
	// upright range from 2 to 5 holds it and the c.
	const down = run('ab\u{20000}cd', {
		matrix: [0, 20, -20, 0, 100, 10],
		advances: [20, 20, 20, 0, 20, 20],
		upright: [[2, 5]],
	});
	const { filled } = drawn([down]);
	expect(filled.map(({ text, angle }) => [text, angle])).toEqual([
		['ab', 90],
		['\u{20000}', 0],
		['c', 0],
		['d', 90],
	]);
	// Upright letters are written at their centers: the first lies between 40 and 60, which gives
	// 10 + 50 = 60, and the c between 60 and 80, which gives 80. Words lying along the line are
	// written at their starts.
	expect(filled.map(({ y }) => y)).toEqual([10, 60, 80, 90]);
});

// The offsets look alike but come about differently: relief moves by 1.1 / √2, about 0.78 pixels,
// a shadow by a 24th of the font size, 20 / 24 or about 0.83. Where relief and outline are both
// set, relief wins, so there are two copies and not nine.
test.each([
	[
		'embossed',
		{ relief: 1 },
		[
			['#000000', 0.8],
			['#ffffff', 0],
		],
	],
	[
		'engraved',
		{ relief: 2, outline: true },
		[
			['#000000', -0.8],
			['#ffffff', 0],
		],
	],
	[
		'embossed in red',
		{ relief: 1, fontcolor: '#FF0000' },
		[
			['#bfbfbf', 0.8],
			['#ff0000', 0],
		],
	],
	[
		'with a shadow',
		{ shadow: true },
		[
			['#c0c0c0', 0.8],
			['#000000', 0],
		],
	],
] as const)('text %s is drawn twice', (_name, look, expected) => {
	const { filled } = drawn([run('a', look)]);
	// Taking 10 away leaves a tiny remainder in the fraction, so it is rounded once more.
	expect(filled.map(({ color, x }) => [color, Math.round((x - 10) * 10) / 10])).toEqual(expected);
});

test('an outline is black around white, and white around dark on a dark view', () => {
	const outlined = [run('a', { outline: true })];
	const { filled } = drawn(outlined);
	// Eight copies around the letter come first; the last one covers their middle.
	expect(filled.map(({ color }) => color)).toEqual([...Array(8).fill('#000000'), '#ffffff']);
	const onDark = drawn(outlined, (renderer) => renderer.setDocumentBackground('#1E1E1E'));
	expect(onDark.filled.map(({ color }) => color)).toEqual([...Array(8).fill('#ffffff'), '#1e1e1e']);
});

test('on a dark view lines are as light as their text, and a highlight stays what it is', () => {
	const line = { type: 'polyPolygonColor', path: 'M10 60h100v4h-100Z' };
	const underlined = run('a', {
		type: 'textDecoratedPortion',
		underline: true,
		decorationsInTextColor: [line],
	});
	// The highlight is bright, so its text is black even though the view is dark.
	const marked = run('b', { fillcolor: '#FFFF00', highlight: { path: 'M200 30h50v40h-50Z' } });
	const onDark = drawn([underlined, marked], (renderer) => renderer.setDocumentBackground('#1E1E1E'));
	expect(onDark.filled.map(({ color }) => color)).toEqual(['#ffffff', '#000000']);
	expect([onDark.at(50, 62), onDark.at(240, 40)]).toEqual(['255,255,255,255', '255,255,0,255']);

	const without = drawn([underlined], (renderer) => renderer.setTextOverride({ underline: false }));
	expect(without.at(50, 62)).toBe('0,0,0,0');
	const plain = drawn([run('i', { fontSize: 80, matrix: [80, 0, 0, 80, 10, 50] })], (renderer) =>
		renderer.setTextOverride({ underline: true }),
	);
	// Below the baseline the letter i has nothing, so a black pixel there can only be the line.
	expect(plain.at(12, 62)).toBe('0,0,0,255');
});

test('paragraphs are numbered in each text, and one can be drawn without its object', () => {
	const paragraph = (text: string, bounds?: number[], ...inside: Primitive[]) =>
		form({ type: 'textHierarchyParagraph', bounds, children: [run(text), ...inside] } as Primitive);
	// Lies inside paragraph 0, and its own paragraphs are numbered 0 and 1 again.
	const inner: Primitive = { type: 'textHierarchyBlock', children: [paragraph('x'), paragraph('y')] };
	const block: Primitive = {
		type: 'textHierarchyBlock',
		children: [paragraph('a', [0, 0, 100, 50], inner), paragraph('b', [0, 60, 100, 100]), paragraph('c')],
	};
	const shape = form({ type: 'polyPolygonColor', path: 'M300 0h50v50h-50Z', color: '#FF0000' } as Primitive);
	const copy: Primitive = { type: 'shadow', children: [inner] };
	const object = [shape, block];
	const texts = (filter?: object) => {
		const { filled, at } = drawn(object, (renderer) => renderer.setParagraphFilter(filter ?? null));
		// The pixel lies in the red shape, which shows whether the rest of the object has been
		// drawn.
		return [filled.map(({ text }) => text).join(''), at(320, 20) !== '0,0,0,0'];
	};
	expect(texts()).toEqual(['axybc', true]);
	expect(texts({ only: 1 })).toEqual(['b', false]);
	// Number 1 is left out in both texts, so y and b are missing. If the inner text didn't give
	// the outer count back, b would have another number and be drawn.
	expect(texts({ skip: [1] })).toEqual(['axc', true]);

	const grown = drawn([block], (renderer) => renderer.setTextOverride({ sizeScale: 2 }));
	// The bounds of a and b together reach from 0 to 100 both ways, so the center is (50, 50); c
	// has none and doesn't count.
	expect(grown.filled[0]).toMatchObject({ x: -30, y: 50 });
	const { collect } = typeModules().TextHierarchyParagraphPrimitive as unknown as {
		collect(primitives: Primitive[]): Primitive[];
	};
	// The shadow comes first and holds a text as well, but it is passed over.
	expect(collect([copy, ...object])).toEqual(block.children);
	expect(collect([copy])).toEqual([]);
});

test('text is measured again once its font has come', () => {
	// Only a run with advances is measured; without them it is written straight away.
	const { renderer, context } = drawn([run('one', { advances: [10, 10, 10] })]);
	expect(renderer._measuredWidths.size).toBeGreaterThan(0);
	renderer.forgetMeasuredText();
	expect(renderer._measuredWidths.size).toBe(0);
	renderer.renderPrimitive(context, run('one', { advances: [10, 10, 10] }));
	expect(renderer._measuredWidths.size).toBeGreaterThan(0);
});

test('a wave lies under a misspelt word for those who edit', () => {
	const wave = (endX: number, fontHeight = 10) =>
		form({
			type: 'wrongSpell',
			startX: 10,
			startY: 50,
			endX,
			endY: 50,
			fontHeight,
			color: '#FF0000',
		} as Primitive);
	/** How far it reaches, in pixels. */
	const reach = (primitive: Primitive, isEdited = true) => {
		const { context } = drawn([primitive], (renderer) => renderer.setEditViewContentVisible(isEdited));
		const { data } = context.getImageData(0, 45, 400, 10);
		let last = 0;
		// Looks at the alpha of each pixel in a band of ten rows, 400 pixels wide; faint edges up
		// to 60 don't count.
		for (let i = 3; i < data.length; i += 4) if (data[i] > 60) last = Math.max(last, ((i - 3) / 4) % 400);
		// The wave begins at pixel 10, so if 29 is the last one it is 20 long; 0 means that
		// nothing was drawn.
		return last && last - 9;
	};
	expect([reach(wave(30)), reach(wave(27.5)), reach(wave(18))]).toEqual([20, 16, 8]);
	expect([reach(wave(30, 4.9)), reach(wave(30), false), reach(wave(10_000))]).toEqual([0, 0, 0]);
});
