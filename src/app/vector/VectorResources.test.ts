/*
 * Runs real PNG bytes through `VectorResources` to check when a picture's object URL is kept or
 * revoked. One test releases pages that share a picture, the other discards the store while a
 * picture is still being decoded.
 */
import { expect, test, vi } from 'vitest';
import { app } from '../../core/app';
import { RequestTracker } from '../../core/RequestTracker';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import { VectorResources } from './VectorResources';

const picture = async (): Promise<Uint8Array> => {
	const canvas = new OffscreenCanvas(1, 1);
	canvas.getContext('2d');
	return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
};

test('the pictures of pages that are let go of go along, unless another page has them', async () => {
	const sendMessage = vi.fn();
	app.socket = { sendMessage } as unknown as typeof app.socket;
	const resources = new VectorResources(new RequestTracker(), () => {});
	for (const checksum of [1, 2]) await resources.take({ checksum, mime: 'image/png' }, await picture());
	const page = (...checksums: number[]) =>
		checksums.map(
			(checksum): VectorEntry => ({
				id: checksum,
				primitives: [{ type: 'bitmap', checksum } as Primitive],
			}),
		);
	// Both pictures are released, but 2 is among the kept ones, so only 1 is revoked and
	// forgotten.
	resources.release(page(1, 2), () => page(2));
	expect([1, 2].map((checksum) => resources.imageFor(checksum) !== undefined)).toEqual([false, true]);
	// Picture 2 is still held, so only 1 is asked for again.
	resources.request(page(1, 2));
	expect(sendMessage.mock.calls).toEqual([[expect.stringContaining('checksum=1')]]);
});

test('a picture that is decoded after the document was closed leaves nothing behind', async () => {
	const bytes = await picture();
	const revoke = vi.spyOn(URL, 'revokeObjectURL');
	const onArrival = vi.fn();
	const resources = new VectorResources(new RequestTracker(), onArrival);

	await resources.take({ checksum: 1, mime: 'image/png' }, bytes);
	expect([resources.imageFor(1)?.naturalWidth, onArrival.mock.calls.length]).toEqual([1, 1]);
	// Not awaited, so that `discard` runs before the picture is stored.
	const late = resources.take({ checksum: 2, mime: 'image/png' }, bytes);
	resources.discard();
	await late;
	// The first `discard` revokes picture 1 and empties the map; the late arrival discards again,
	// revoking 2, and returns before `onArrival`.
	expect([revoke.mock.calls.length, resources.imageFor(2), onArrival.mock.calls.length]).toEqual([
		2,
		undefined,
		1,
	]);
});
