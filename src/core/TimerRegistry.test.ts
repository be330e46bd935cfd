/*
 * Runs the registry on real clocks and checks that its names follow each timer from start to end.
 */
import { expect, test } from 'vitest';
import { TimerRegistry } from './TimerRegistry';

test('timers run under their names until they are cleared by id and kind', async () => {
	const timers = new TimerRegistry();
	const ran: string[] = [];
	const note = (name: string) => () => void ran.push(name);
	timers.setTimeout('soon', note('soon'));
	timers.clearTimeout(timers.setTimeout('never', note('never')));
	const beat = timers.setInterval('beat', note('beat'), 1);
	// The id is an interval's, so clearing it as a timeout leaves it running.
	timers.clearTimeout(beat);
	expect(timers.names).toEqual(['soon', 'beat']);

	await new Promise<unknown>((done) => timers.requestAnimationFrame('frame', done));
	await expect.poll(() => ran).toEqual(expect.arrayContaining(['soon', 'beat']));
	timers.clearInterval(beat);
	timers.clearInterval(beat);
	expect(ran).not.toContain('never');
	// The timeout and the frame left the list themselves when they ran.
	expect(timers.names).toEqual([]);
});
