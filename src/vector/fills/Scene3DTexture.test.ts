/*
 * Pins down the numbers that gradients, hatches, pictures and colours yield for a texture's size,
 * without painting anything.
 */
import { expect, test } from 'vitest';
import { gradientOf, hatchOf, pictureOf, rgb } from './Scene3DTexture';

const colorStops = [
	{ offset: 0, color: '#000000' },
	{ offset: 1, color: '#ffffff' },
];

test('a gradient lies on the texture as on a flat area', () => {
	const { back, colors } = gradientOf({ style: 'linear', border: 0.5, colorStops }, [200, 100])!;
	// The border takes the upper half, so the ramp runs from y 50 to 100.
	expect([back.apply(0, 50).y, back.apply(0, 100).y]).toEqual([0, 1]);
	expect(colors).toEqual([0, 0, 0, 1, 1, 1]);
	expect(gradientOf({ style: 'rect', colorStops }, [200, 100])).toMatchObject({ style: 5, aspect: 2 });
	expect(gradientOf({ colorStops: [] }, [1, 1])).toBeUndefined();
	const [{ color }] = colorStops;
	// Stops of one colour collapse into a single one, moved to offset 0.
	expect(
		gradientOf(
			{
				colorStops: [
					{ offset: 0.4, color },
					{ offset: 1, color },
				],
			},
			[1, 1],
		)?.offsets,
	).toEqual([0]);
});

test('lines of a hatch lie at whole numbers', () => {
	// A hundredth of a millimetre is 1440/2540 twips.
	const { rows } = hatchOf({ style: 'double', distance: (10 * 1440) / 2540 }, [100, 50]);
	const lineAt = (set: number, x: number, y: number) =>
		rows[3 * set] * x + rows[3 * set + 1] * y + rows[3 * set + 2];
	expect([lineAt(0, 7, 0), lineAt(0, 7, 20)].map((value) => Math.round(value * 1e6) / 1e6)).toEqual([0, 2]);
	// This set is turned by 90 degrees, so x counts: 30 / 10 is 3, its sign depending on the turn.
	expect(Math.abs(lineAt(1, 30, 7) - lineAt(1, 0, 7))).toBeCloseTo(3);
	expect(hatchOf({ style: 'triple' }, [1, 1]).rows).toHaveLength(9);
});

test('a picture is moved by rows or by columns, and colours are read as the engine reads them', () => {
	// A shift along x rules out one along y, and the height of 0.1 is raised to 1.
	expect(pictureOf({ tiling: true, offsetX: 0.5, offsetY: 0.5 }, [200, 0.1])).toMatchObject({
		...{ range: [0, 0, 200, 1], tiled: true, offsetX: 0.5, offsetY: 0 },
	});
	// Three digits aren't doubled: 0xabc is read as 0x000abc.
	expect(rgb('#abc').map((value) => Math.round(value * 255))).toEqual([0, 10, 188]);
	expect(rgb(undefined)).toEqual([0, 0, 0]);
});
