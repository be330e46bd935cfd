/**
 * Stands in for the browser's `ImageDecoder` where there is none, as on pages that come without encryption. It takes
 * GIFs only. Frames are put together in their order; whoever jumps back begins from where the last jump led.
 */

import { GifReader } from './GifReader';

/**
 * The state from which frame `index` can be drawn: the frame before it is still in `pixels`, and
 * `savedPixels` may be needed to take it away.
 */
interface Checkpoint {
	index: number;
	pixels: Uint8ClampedArray<ArrayBuffer>;
	savedPixels?: Uint8ClampedArray<ArrayBuffer>;
}

type Frame = HTMLCanvasElement & { duration: number; close(): void };

const GIF = 'image/gif';

export class GifImageDecoderPolyfill {
	readonly type: string;
	/** The whole file is there from the start. */
	readonly complete = true;
	readonly completed: Promise<void>;
	readonly tracks;

	private _reader?: GifReader;
	/**
	 * Kept instead of thrown, so that bad data shows as a rejection of `completed`, `tracks.ready`
	 * and `decode`.
	 */
	private readonly _error?: Error;
	/** After the frames before `_nextIndex`. */
	private _pixels = new Uint8ClampedArray();
	/** As it was before a frame that is to leave no trace. */
	private _savedPixels?: Uint8ClampedArray<ArrayBuffer>;
	/**
	 * The frame that can be drawn without going back. The one before it is disposed of only when
	 * this one is drawn.
	 */
	private _nextIndex = 0;
	private _checkpoint?: Checkpoint;

	constructor(init: { type: string; data: ArrayBuffer | ArrayBufferView }) {
		if (!init?.type) throw new TypeError('ImageDecoder needs a type');
		const { type, data } = init;
		this.type = type;
		if (type !== GIF) this._error = new DOMException(type, 'NotSupportedError');
		else {
			try {
				// A view may cover just a part of its buffer, so its offset and length have to be
				// kept.
				const bytes = ArrayBuffer.isView(data)
					? new Uint8Array(data.buffer, data.byteOffset, data.byteLength)
					: new Uint8Array(data);
				const reader = new GifReader(bytes);
				this._pixels = new Uint8ClampedArray(reader.width * reader.height * 4);
				// Set last: if the pixels can't be allocated, there is no reader and `tracks`
				// stays empty.
				this._reader = reader;
			} catch (error) {
				this._error = encodingError(error);
			}
		}
		this.completed = this._error ? Promise.reject(this._error) : Promise.resolve();
		// Nobody has to wait for it.
		this.completed.catch(() => {});
		this.tracks = { ready: this.completed, ...tracksOf(this._reader) };
	}

	static async isTypeSupported(type: string): Promise<boolean> {
		return type === GIF;
	}

	/**
	 * Nothing is awaited in here, so calls that overlap run one after another and can't mix up the
	 * shared pixels.
	 */
	async decode({ frameIndex = 0 } = {}): Promise<{ image: Frame; complete: true }> {
		if (this._error) throw this._error;
		const reader = this._reader;
		if (!reader) throw new DOMException('decoder is closed', 'InvalidStateError');
		if (!reader.frames[frameIndex]) throw new RangeError('frame index out of range');
		try {
			this.drawUpTo(reader, frameIndex);
			return { image: this.createFrame(reader, frameIndex), complete: true };
		} catch (error) {
			throw encodingError(error);
		}
	}

	/**
	 * Frames handed out have canvases of their own and outlive this; a later `decode` rejects.
	 */
	close(): void {
		this._reader = undefined;
		this._pixels = new Uint8ClampedArray();
		this._savedPixels = undefined;
		this._checkpoint = undefined;
		this._nextIndex = 0;
	}

	/**
	 * Say frames 0 to 9 are drawn and 4 is asked for: without a checkpoint it starts blank, draws
	 * 0 to 3, stores a checkpoint for 4 and draws 4. Asked for 4 again, it restores that and draws
	 * a single frame. Playing in order makes no checkpoints, and a return to 0 needs none, so the
	 * last one stays.
	 */
	private drawUpTo(reader: GifReader, index: number): void {
		const isJump = index !== this._nextIndex;
		if (index < this._nextIndex) this.restore(index);
		while (this._nextIndex < index) this.drawNextFrame(reader);
		if (isJump && index > 0 && this._checkpoint?.index !== index) {
			this._checkpoint = { index, pixels: this._pixels.slice(), savedPixels: this._savedPixels?.slice() };
		}
		this.drawNextFrame(reader);
	}

	private restore(index: number): void {
		const checkpoint = this._checkpoint;
		if (checkpoint && checkpoint.index <= index) {
			// Copied into the existing array, because drawing goes on in it and must not alter the
			// checkpoint.
			this._pixels.set(checkpoint.pixels);
			this._savedPixels = checkpoint.savedPixels?.slice();
			this._nextIndex = checkpoint.index;
		} else {
			this._pixels.fill(0);
			this._nextIndex = 0;
		}
	}

	private drawNextFrame(reader: GifReader): void {
		const index = this._nextIndex;
		// Must come before the copy below, which would otherwise hold what the previous frame was
		// to take away.
		if (index > 0) this.disposeFrame(reader, index - 1);
		if (reader.frames[index].disposal === 3) this._savedPixels = this._pixels.slice();
		reader.drawFrame(index, this._pixels);
		this._nextIndex++;
	}

	private disposeFrame({ frames, width, height }: GifReader, index: number): void {
		const frame = frames[index];
		if (frame.disposal === 3 && this._savedPixels) this._pixels.set(this._savedPixels);
		if (frame.disposal !== 2) return;
		// Clipped to the picture, or the fill would run into the next row: at a width of 100, a
		// frame at x 90 that is 20 wide is cleared up to column 100, not 110.
		const end = Math.min(frame.x + frame.width, width);
		for (let row = frame.y; row < Math.min(frame.y + frame.height, height); row++) {
			if (end > frame.x) this._pixels.fill(0, (row * width + frame.x) * 4, (row * width + end) * 4);
		}
	}

	private createFrame({ width, height, frames }: GifReader, index: number): Frame {
		const canvas = Object.assign(document.createElement('canvas'), { width, height });
		canvas.getContext('2d')!.putImageData(new ImageData(this._pixels.slice(), width, height), 0, 0);
		// The delay counts hundredths of a second, the duration microseconds: 10 becomes 100,000.
		return Object.assign(canvas, {
			duration: frames[index].delay * 10_000,
			/** Browsers give the room back at once only for a canvas without a size. */
			close: () => void Object.assign(canvas, { width: 0, height: 0 }),
		});
	}
}

function tracksOf(reader: GifReader | undefined) {
	if (!reader) return { length: 0, selectedIndex: -1, selectedTrack: null };
	// A loop count of 0 means without end, and a missing one means no repetition.
	const { frames, loopCount } = reader;
	const selectedTrack = {
		animated: frames.length > 1,
		frameCount: frames.length,
		repetitionCount: loopCount === 0 ? Infinity : (loopCount ?? 0),
		selected: true,
	};
	return { length: 1, selectedIndex: 0, selectedTrack };
}

function encodingError(error: unknown): DOMException {
	return new DOMException((error as Error).message, 'EncodingError');
}

// Importing the module is enough to install it; `GifFrameSource.load` waits for that before it
// creates a decoder. A browser's own decoder is left in place.
if (!('ImageDecoder' in window)) Object.assign(window, { ImageDecoder: GifImageDecoderPolyfill });
