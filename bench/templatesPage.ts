/** The page's side of the measurement of templates: shows both in turns in the client's page. */

import type { AppState } from '../src/core/app';
import { painted, timeToPicture } from './timeToPicture';

const TEMPLATES = 500;
/**
 * Odd, so that the median is a single ratio: index 7 of the 15 sorted ones.
 */
const ROUNDS = 15;
const WARM_UP = 3;

const { app } = window as unknown as { app: AppState };

/** Each has a picture of its own, as large as those of the app. */
async function makePictures(): Promise<string[]> {
	const canvas = new OffscreenCanvas(340, 480);
	const context = canvas.getContext('2d')!;
	context.font = '80px sans-serif';
	const pictures: string[] = [];
	for (let picture = 0; picture < TEMPLATES; picture++) {
		// One canvas serves all pictures, so the white has to cover the last number before the
		// next is drawn.
		context.fillStyle = '#fff';
		context.fillRect(0, 0, 340, 480);
		context.fillStyle = '#000';
		context.fillText(String(picture), 40, 120);
		pictures.push(URL.createObjectURL(await canvas.convertToBlob()));
	}
	return pictures;
}

/** The same pictures, which also come when they are in sight, and the same names. */
function bareGrid(pictures: readonly string[]): HTMLElement {
	const grid = document.createElement('div');
	grid.style.cssText = 'position: fixed; inset: 0; z-index: 2000; overflow: auto; background: #fff';
	for (const [picture, address] of pictures.entries()) {
		const figure = document.createElement('figure');
		figure.style.cssText = 'display: inline-block; width: 168px; margin: 4px; text-align: center';
		const image = document.createElement('img');
		// Has to be set before the address, as setting that may start an eager load.
		image.loading = 'lazy';
		image.style.height = '126px';
		image.src = address;
		const name = document.createElement('figcaption');
		name.textContent = `Template ${picture}`;
		figure.append(image, name);
		grid.append(figure);
	}
	return grid;
}

export async function measure(): Promise<number> {
	const pictures = await makePictures();
	const templates = pictures.map((preview, number) => ({
		...{ id: `t${number}`, name: `Template ${number}`, type: 'pennar', preview, path: 'data:,' },
		...{ basename: `Template ${number}.txt`, searchText: `template ${number}` },
	}));
	// From here on, whatever the page asks for through window.fetch gets this list. It has to be
	// in place before the backstage opens and asks for templates.
	window.fetch = async () => Response.json(templates);
	const backstage = app.map.backstageView!;
	backstage.show('new');
	// The first template stands for the list having arrived; without this wait, the first rounds
	// could time an empty tab.
	while (!document.getElementById('t0')) await painted();
	const tab = (id: string) => document.getElementById(`backstage-${id}`)!;
	const ratios: number[] = [];
	for (let round = -WARM_UP; round < ROUNDS; round++) {
		// Both sides start from the other tab, already painted. The time of this switch is
		// dropped, and rounds below zero only warm up.
		await timeToPicture(() => tab('open').click());
		const client = await timeToPicture(() => tab('new').click());
		await timeToPicture(() => tab('open').click());
		const bare = await timeToPicture(() => document.body.append(bareGrid(pictures)));
		// Removes the grid that was just appended. This relies on nothing else being added to the
		// end of the body in the meantime.
		document.body.lastElementChild!.remove();
		if (round >= 0) ratios.push(client / bare);
	}
	return ratios.toSorted((a, b) => a - b)[ROUNDS >> 1];
}
