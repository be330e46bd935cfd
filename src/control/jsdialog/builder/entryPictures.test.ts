/*
 * Follows an entry's picture from the request to the answer, with a real builder and a callback
 * that records events instead of sending them. An entry is counted as pending once it is in view,
 * its request goes out when the document reports that it has loaded, and the answer ends the
 * count. Requests and counts are shared by the tests, so each must end with none pending.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createTestMap } from '../../../../test/testMap';
import { LayoutingService } from '../../../app/LayoutingService';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import { OnDemandRenderer } from './entryPictures';
import { JSDialogBuilder } from './JSDialogBuilder';

const PICTURE = 'data:image/png;base64,AA==';

let builder: JSDialogBuilder;
let asked: unknown[];
let cell: HTMLElement;

beforeEach(() => {
	const { map } = createTestMap();
	// Nothing else is there that could load.
	map.off('docloaded');
	app.layoutingService = new LayoutingService();
	// Runs the work at once, so the placeholder is already watched when showEntry returns.
	vi.spyOn(RenderManager, 'appendAfterVisualsReady').mockImplementation((callback) => callback());
	asked = [];
	// The fifth argument, the builder itself, is left out of the comparison.
	builder = new JSDialogBuilder({ map, cssClass: '', callback: (...event) => asked.push(event.slice(0, 4)) });
	cell = document.createElement('div');
	document.body.append(cell);
});

function showEntry(id: string, text = id): void {
	const placeholder = document.createElement('span');
	placeholder.textContent = text;
	cell.append(placeholder);
	OnDemandRenderer(builder, 'fonts', 'combobox', id, placeholder, cell, text);
}

test('pictures are asked for when the document is there, and shown from then on', async () => {
	showEntry('3');
	// Intersections are reported asynchronously, hence the polling.
	await expect.poll(() => app.pendingOnDemandRenders).toBe(1);
	expect(asked).toEqual([]);
	// The status comes twice, but only the change to loaded sends, so one request is expected.
	for (let i = 0; i < 2; i++) app.map.fire('docloaded', { status: true });
	const dpi = Math.trunc(100 * devicePixelRatio);
	expect(asked).toEqual([['combobox', 'render_entry', { id: 'fonts' }, `3;${dpi};${dpi}`]]);

	const picture = { control_id: 'fonts', action_type: 'entrypicture', position: '3', image: PICTURE };
	builder.executeAction(document.body, picture);
	expect(app.pendingOnDemandRenders).toBe(0);
	cell.replaceChildren();
	// The same builder still holds the picture, so the new placeholder is replaced without another
	// request.
	showEntry('3', 'Serif');
	expect(cell.querySelector('img')).toMatchObject({ src: PICTURE, alt: 'Serif' });
});

test('nobody waits for the picture of a list that has gone', async () => {
	showEntry('4');
	await expect.poll(() => app.pendingOnDemandRenders).toBe(1);
	// A container off the page makes the request drop itself and its count instead of being sent.
	cell.remove();
	app.map.fire('docloaded', { status: false });
	app.map.fire('docloaded', { status: true });
	expect([asked, app.pendingOnDemandRenders]).toEqual([[], 0]);
});
