/*
 * Counts drawings to show when a preview is kept and when it is drawn anew. `nextNumber` returns
 * that count, so a `wid` tells which drawing the picture came from.
 */
import { expect, test } from 'vitest';
import { Previews } from './Previews';

test('a picture is drawn once for all, again when it looks different, and again when it has failed', async () => {
	let drawn = 0;
	let isBroken = false;
	const paint = () => {
		if (isBroken) throw new Error('Broken');
		drawn++;
	};
	const previews = new Previews({ paint, nextNumber: () => drawn });
	const size = { width: 16, height: 9, tileposx: 0, tileposy: 0, tilewidth: 160, tileheight: 90 };
	const all = { left: 0, top: 0, right: 160, bottom: 90 };
	const ask = async (...parts: string[]) => {
		const pictures = await Promise.all(parts.map((part) => previews.get({ ...size, part })));
		return pictures.map(({ wid }) => wid);
	};
	expect(await ask('a', 'a', 'b', 'a')).toEqual([1, 1, 2, 1]);
	previews.invalidate({ part: 'a', ...all });
	// Not awaited: the request is in place, but its drawing hasn't begun when the next change
	// comes.
	const late = ask('a');
	// It is on its way, and shows this too.
	previews.invalidate({ part: 'a', ...all });
	expect(await Promise.all([late, ask('a', 'b')])).toEqual([[3], [3, 2]]);
	previews.invalidate({ part: 'a', ...all });
	isBroken = true;
	await expect(ask('a')).rejects.toThrow('Broken');
	isBroken = false;
	// The failed drawing threw before it was counted, so this is the fourth.
	expect(await ask('a')).toEqual([4]);
});
