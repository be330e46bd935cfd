/** The page's side of the measurement of shows that rest: after an effect, and before the next one. */

import { beginShow, type Client } from './shownSlide';

const pause = (milliseconds: number) => new Promise((over) => setTimeout(over, milliseconds));

export async function measure(): Promise<number> {
	const client = window as unknown as Client;
	const { _slideShowNavigator: navigator } = await beginShow(client);
	let frames = 0;
	client.app.map.on('newslideshowframe', () => frames++);
	navigator.stepOn();
	await pause(2000);
	if (!frames) throw new Error('The effect has not been seen.');
	frames = 0;
	await pause(2000);
	return frames;
}
