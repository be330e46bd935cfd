import { expect, test } from 'vitest';
import { read } from './SvgPathReader';

/** Each polygon as its points, "x,y", with "<" and the control point behind and ">" and the one ahead; "Z" closes. */
function described(data: string): string[] {
	const round = (...values: (number | undefined)[]) =>
		values.map((value) => Math.round(value! * 100) / 100).join();
	return read(data).map(({ points, closed }) =>
		[
			...points.map(
				({ x, y, behindX, behindY, aheadX, aheadY }) =>
					round(x, y) +
					(behindX === undefined ? '' : `<${round(behindX, behindY)}`) +
					(aheadX === undefined ? '' : `>${round(aheadX, aheadY)}`),
			),
			...(closed ? ['Z'] : []),
		].join(' '),
	);
}

test.each([
	['M10 20L30 40', ['10,20 30,40']],
	['m10 20 5 5', ['10,20 15,25']],
	['M10-5 1.5.5 1e1+2', ['10,-5 1.5,0.5 10,2']],
	['M0 0H10v5h-2V1', ['0,0 10,0 10,5 8,5 8,1']],
	['M0 0L10 0L10 10Z', ['0,0 10,0 10,10 Z']],
	['M0 0C10 0 20 10 20 20S40 40 40 20', ['0,0>10,0 20,20<20,10>20,30 40,20<40,40']],
	['M0 0Q10 0 10 10', ['0,0>6.67,0 10,10<10,3.33']],
	['M0 0Q3 0 3 3T6 6', ['0,0>2,0 3,3<3,1>3,5 6,6<4,6']],
	// Smooth curves go on only from curves of their own kind.
	['M0 0Q3 0 3 3S9 9 9 6', ['0,0>2,0 3,3<3,1>3,3 9,6<9,9']],
	['M0 0C1 0 3 1 3 3T6 6', ['0,0>1,0 3,3<3,1>3,3 6,6<4,4']],
	['M0 0L10 10A5 5 0 0 1 20 20L30 30', ['0,0 10,10 30,30']],
	['M0 0L10 0Z 7 7 L5 5', ['0,0 10,0 Z', '0,0 5,5']],
	['M1 1L2 1Zc1 1 2 2 3 3', ['1,1 2,1 Z', '1,1>2,2 4,4<3,3']],
	['M0 0M5 5', ['0,0', '5,5']],
	['C1 1 2 2 3 3', ['3,3<2,2']],
	// Malformed
	['', []],
	['10 20', []],
	['M0 0L10', ['0,0 10,0']],
	['M0 0L10Z', ['0,0 10,0']],
])('%s', (data, polygons) => {
	expect(described(data)).toEqual(polygons);
});
