/*
 * Compares the whole flat vertex list, so start and direction count too: from the top right to the
 * left, down that side, and up again on the right.
 */
import { expect, test } from 'vitest';
import { rectanglesToPolygon } from './rectanglesToPolygon';

// A row is matched by the top of its first piece: of the tops 0, 4 and 8, the last is 8 away from
// the first, beyond the tolerance of 5, and opens a new row. With the factor 0.5, the width 151
// gives 75.5, expected as 76.
test.each<[string, Parameters<typeof rectanglesToPolygon>, number[]]>([
	['nothing', [[]], []],
	['one line', [[[10, 0.5, 20, 10]]], [30, 0.5, 10, 0.5, 10, 10.5, 30, 10.5, 30, 0.5]],
	[
		'a line of two pieces, as high as the first',
		[
			[
				[10, 0, 20, 10],
				[30, 5, 20, 12],
			],
		],
		[50, 0, 10, 0, 10, 10, 50, 10, 50, 0],
	],
	[
		'two lines from the bottom up, in another unit',
		[
			[
				[0, 10, 151, 10],
				[0, 0, 100, 10],
			],
			0.5,
		],
		[50, 0, 0, 0, 0, 5, 0, 10, 76, 10, 76, 5, 50, 5, 50, 0],
	],
	[
		'an indented line',
		[
			[
				[0, 0, 100, 10],
				[20, 10, 50, 10],
			],
		],
		[100, 0, 0, 0, 0, 10, 20, 10, 20, 20, 70, 20, 70, 10, 100, 10, 100, 0],
	],
	[
		'pieces that lie near each other, but not all near the first',
		[
			[
				[0, 0, 10, 10],
				[10, 4, 10, 10],
				[20, 8, 10, 10],
			],
		],
		[20, 0, 0, 0, 0, 10, 20, 8, 20, 18, 30, 18, 30, 8, 20, 10, 20, 0],
	],
])('the border around %s', (_, args, polygon) => {
	expect(rectanglesToPolygon(...args)).toEqual(polygon);
});
