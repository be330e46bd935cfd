/**
 * Plays a GIF that moves: it decodes frame by frame, and tells whoever draws it of each new one. Slides that are edited
 * and those of a show have their frames from here.
 */

import { app } from '../../core/app';
import { loadPart } from '../loadPart';

/** What canvases and the graphics card draw. It stays the source's, which closes it. */
export type GifFrame = (VideoFrame | HTMLCanvasElement) & {
	/** Microseconds. */
	readonly duration?: number | null;
	close(): void;
};

/** A source keeps no more: each takes as much memory as the whole picture. Those behind are decoded each time. */
const GIF_MAX_CACHED_FRAMES = 60;
/** That of a frame that names none, as browsers have it. */
const GIF_DEFAULT_FRAME_DURATION_MICROS = 100_000;
/** Milliseconds: that of a frame on most displays. */
const SHORTEST_WAIT = 16;

/** By their addresses, also those on their way. */
const gifBytesCache = new Map<string, Promise<ArrayBuffer>>();

export class GifFrameSource {
	private _decoder?: ImageDecoder;
	/** 0 until it is known. */
	_frameCount = 0;
	private _frameIndex = 0;
	private _currentFrame?: GifFrame;
	/** The current frame isn't kept, and is closed when the next one comes. */
	private _currentFrameOwned = false;
	private readonly _frameCache = new Map<number, GifFrame>();
	private _timer?: number;
	private _disposed = false;

	constructor(
		private readonly _url: string,
		private readonly _onFrame: () => void,
	) {}

	static isSupported(): boolean {
		return 'ImageDecoder' in window;
	}

	async load(): Promise<void> {
		try {
			const bytes = _fetchImageBytes(this._url);
			if (!GifFrameSource.isSupported()) await loadPart(() => import('./GifImageDecoderPolyfill'));
			this._initDecoder(await bytes);
		} catch (error) {
			this.fail('load', error);
		}
	}

	getCurrentFrame(): GifFrame | null {
		return this._currentFrame ?? null;
	}

	/** Also while something is on its way. */
	dispose(): void {
		this._disposed = true;
		app.timerRegistry.clearTimeout(this._timer);
		this.dropOwnedFrame();
		this._currentFrame = undefined;
		for (const frame of this._frameCache.values()) frame.close();
		this._frameCache.clear();
		this._decoder?.close();
		this._decoder = undefined;
	}

	/** The first frame is in sight already: its time runs while the decoder finds out how many there are. */
	private _initDecoder(data: ArrayBuffer): void {
		if (this._disposed) return;
		const decoder = new ImageDecoder({ data, type: 'image/gif' });
		this._decoder = decoder;
		decoder.tracks.ready.then(
			() => {
				if (!this._disposed) this._frameCount = decoder.tracks.selectedTrack?.frameCount ?? 0;
			},
			(error) => {
				app.timerRegistry.clearTimeout(this._timer);
				this.fail('load', error);
			},
		);
		this._scheduleNextFrame(GIF_DEFAULT_FRAME_DURATION_MICROS);
	}

	private _scheduleNextFrame(durationMicros: number): void {
		if (this._frameCount) this._frameIndex = (this._frameIndex + 1) % this._frameCount;
		const wait = Math.max(SHORTEST_WAIT, durationMicros / 1000);
		this._timer = app.timerRegistry.setTimeout('gifframe', () => this._decodeNextFrame(), wait);
	}

	private async _decodeNextFrame(): Promise<void> {
		const { _decoder: decoder, _frameCount: count, _frameCache: cache } = this;
		if (this._disposed || !decoder) return;
		if (!count) {
			this._scheduleNextFrame(GIF_DEFAULT_FRAME_DURATION_MICROS);
			return;
		}
		const index = this._frameIndex % count;
		const cached = cache.get(index);
		if (cached) {
			this._showFrame(cached, false);
			return;
		}
		let frame: GifFrame;
		try {
			frame = (await decoder.decode({ frameIndex: index })).image;
		} catch (error) {
			this.fail('decode', error);
			return;
		}
		if (this._disposed) {
			frame.close();
			return;
		}
		const isKept = cache.size < GIF_MAX_CACHED_FRAMES;
		if (isKept) cache.set(index, frame);
		this._showFrame(frame, !isKept);
	}

	private _showFrame(frame: GifFrame, owned: boolean): void {
		this.dropOwnedFrame();
		this._currentFrame = frame;
		this._currentFrameOwned = owned;
		this._onFrame();
		// Whoever has heard of it may have ended the picture.
		if (!this._disposed) this._scheduleNextFrame(frame.duration || GIF_DEFAULT_FRAME_DURATION_MICROS);
	}

	private dropOwnedFrame(): void {
		if (this._currentFrameOwned) this._currentFrame?.close();
		this._currentFrameOwned = false;
	}

	/** Nobody waits any more for what ends by itself. */
	private fail(step: string, error: unknown): void {
		if (!this._disposed) app.console.error(`GifFrameSource.${step} failed:`, error);
	}
}

function _fetchImageBytes(url: string): Promise<ArrayBuffer> {
	const known = gifBytesCache.get(url);
	if (known) return known;
	const download = fetch(url).then((response) => {
		if (!response.ok) throw new Error(`GifFrameSource: fetch failed with status ${response.status}`);
		return response.arrayBuffer();
	});
	gifBytesCache.set(url, download);
	// The next one tries again.
	download.catch(() => gifBytesCache.get(url) === download && gifBytesCache.delete(url));
	return download;
}
