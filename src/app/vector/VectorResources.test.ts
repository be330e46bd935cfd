import { expect, test, vi } from 'vitest';
import { RequestTracker } from '../../core/RequestTracker';
import { VectorResources } from './VectorResources';

test('a picture that is decoded after the document was closed leaves nothing behind', async () => {
	const canvas = new OffscreenCanvas(1, 1);
	canvas.getContext('2d');
	const bytes = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
	const revoke = vi.spyOn(URL, 'revokeObjectURL');
	const onArrival = vi.fn();
	const resources = new VectorResources(new RequestTracker(), onArrival);

	await resources.take({ checksum: 1, mime: 'image/png' }, bytes);
	expect([resources.imageFor(1)?.naturalWidth, onArrival.mock.calls.length]).toEqual([1, 1]);
	const late = resources.take({ checksum: 2, mime: 'image/png' }, bytes);
	resources.discard();
	await late;
	expect([revoke.mock.calls.length, resources.imageFor(2), onArrival.mock.calls.length]).toEqual([
		2,
		undefined,
		1,
	]);
});
