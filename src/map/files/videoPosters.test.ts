/*
 * Adds two videos at once and feeds in selections by hand, to see that each poster is sent for a
 * different new object.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { recordVideo } from '../../../test/recordVideo';
import { createTestMap } from '../../../test/testMap';
import { DocEvents } from '../../app/DocEvents';
import { RenderManager } from '../../app/tiles/RenderManager';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { app } from '../../core/app';
import { addPoster } from './videoPosters';

test('each of two videos gets its own picture, whatever else is selected meanwhile', async () => {
	// Before that there is no sound to record.
	await userEvent.click(document.body);
	const { map } = createTestMap();
	app.events = new DocEvents();
	Object.assign(map, { _docLayer: { _selectedPart: 0 } });
	// Object 3 is on the page already, so selecting it must not count as an arrival.
	const objects = new Map([[3, {}]]);
	vi.spyOn(RenderManager, 'requestPart').mockReturnValue({ objects } as unknown as VectorPartData);
	const posters: string[] = [];
	map.on('videoposter', ({ id }) => posters.push(id));
	const content = await (await fetch(await recordVideo('#ff0000'))).blob();
	// Each call listens for selections before its first wait, so both are ready when the events
	// below fire.
	const added = [1, 2].map(() => addPoster(map, new File([content], 'video.webm')));
	// The first 7 goes to one video and is known from then on; 3 and the second 7 are passed over,
	// and 8 goes to the other.
	for (const id of [3, 7, 3, 7, 8]) app.events.fire('graphicselectionchanged', { objectIds: [id] });
	await Promise.all(added);
	// Sorted, as either picture may be finished first.
	expect(posters.sort()).toEqual(['7', '8']);
});
