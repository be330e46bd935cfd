/**
 * A slide as pictures on the graphics card: one for each run of objects that move together. They are painted once, ahead of
 * time if there is any, and a frame lays them over each other, each as its effect has it by then. The compositor has a set
 * of these for the slide that is left and one for the slide that comes, on each canvas that shows them.
 */

import type { DrawState, DrawStates } from '../../app/vector/slides/drawStates';
import { textEntryOf } from '../../app/vector/slides/pageEntries';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import type { Matrix2D } from '../../geometry/Matrix2D';
import { collect, isOnlyParagraphs } from '../../vector/text/paragraphs';
import type { ColorOverride, TextOverride } from '../../vector/VectorPrimitiveRenderer';
import { RenderContextGl } from '../context/RenderContextGl';
import type { ShownFrame } from '../players/AnimatedContentRenderer';
import { type Rectangle, SlideQuadsGl, type Transform } from '../renderer/SlideQuadsGl';
import { painting } from './painting';
import { masterVideosLeftOut, type PaintRun, paintRuns, splitAtMasterVideos } from './paintRuns';
import { boundsOf, cut, cutAround, MARGIN, PARAGRAPH_OVERHANG, toPixels } from './pixels';
import { stencil, stencilFragmentShader, stencilVertexShader } from './stencil';

/** A word or a letter of a text that a morph moves by itself. */
export interface LayerPiece {
	/** Among the states: no object has it. */
	key: number;
	/** The object whose text it is from, and the number of the paragraph. */
	owner: number;
	paragraph: number;
	/** The unit square onto its place on the slide, in twips. */
	frame: Matrix2D;
}

/** The pieces of one paragraph are cut from one drawing of it. */
export interface PieceCut {
	owner: number;
	paragraph: number;
	area?: Rectangle;
	layers: TextureLayer[];
	/** Of each layer, x and y going round. */
	corners: number[][];
	painted: boolean;
}

export interface TextureLayer {
	run: PaintRun;
	paragraph?: number;
	/** That its texture covers now, and did at first: larger letters take more. */
	pixels: Rectangle;
	ownPixels: Rectangle;
	texture: WebGLTexture;
	/** In which it was painted. */
	colorOverride?: ColorOverride;
	textOverride?: TextOverride;
	/** 0 as long as there is no picture in it. */
	bytes: number;
	/** Only for a text that is taken apart. */
	split: boolean;
	piece?: number;
	cut?: PieceCut;
}

/** Of a video, or of a picture that moves. */
export interface MediaFrame extends ShownFrame {
	/** The still picture of its object may have more, and isn't drawn. */
	isWhole?: boolean;
}

/** By the ids of their objects, on the slide or on its master page. */
export type MediaFrames = ReadonlyMap<number, MediaFrame>;

const MEGABYTE = 1024 * 1024;

const topics = joinTopics(painting, stencil);
type Topics = typeof topics;

export interface VectorSlideLayers extends Topics {}

export class VectorSlideLayers {
	static {
		addTopics(VectorSlideLayers, topics);
	}

	/** Of all sets. */
	static allTextureBytes = 0;

	readonly quads: SlideQuadsGl;
	readonly stencilProgram: WebGLProgram;
	readonly stencilArray: WebGLVertexArrayObject;
	readonly stencilBuffer: WebGLBuffer;

	/** From back to front. */
	layers: TextureLayer[] = [];
	unpainted: TextureLayer[] = [];
	/** Objects of which there are pieces. */
	readonly splitOwners = new Set<number>();
	textureBytes = 0;
	private readonly videoBytes = new Map<number, number>();

	// --- What they show
	slideHash?: string;
	data?: VectorPartData;
	private master?: VectorPartData;
	/** Pages are changed in place. */
	private versions: readonly (number | undefined)[] = [];
	private pieces?: readonly LayerPiece[];
	hiddenMasterObjects: ReadonlySet<number> = new Set();
	canvasWidth = 0;
	canvasHeight = 0;
	/** Pixels a twip. */
	scaleX = 1;
	scaleY = 1;

	/** Throws when the graphics card refuses it. */
	constructor(readonly context: RenderContextGl) {
		const gl = context.getGl()!;
		this.quads = new SlideQuadsGl(context);
		const shaders = [
			context.createVertexShader(stencilVertexShader)!,
			context.createFragmentShader(stencilFragmentShader)!,
		] as const;
		this.stencilProgram = context.createProgram(...shaders)!;
		for (const shader of shaders) gl.deleteShader(shader);
		this.stencilArray = gl.createVertexArray();
		this.stencilBuffer = gl.createBuffer();
		gl.bindVertexArray(this.stencilArray);
		gl.bindBuffer(gl.ARRAY_BUFFER, this.stencilBuffer);
		const place = gl.getAttribLocation(this.stencilProgram, 'a_pixel');
		gl.enableVertexAttribArray(place);
		gl.vertexAttribPointer(place, 2, gl.FLOAT, false, 0, 0);
		gl.bindVertexArray(null);
	}

	// --- What they are made for

	holds(
		slideHash: string,
		data: VectorPartData,
		master: VectorPartData | undefined,
		canvasWidth: number,
		canvasHeight: number,
		pieces?: readonly LayerPiece[],
	): boolean {
		const isSameSlide = this.slideHash === slideHash && this.data === data && this.master === master;
		const isSameSize = this.canvasWidth === canvasWidth && this.canvasHeight === canvasHeight;
		return isSameSlide && isSameSize && this.pieces === pieces;
	}

	/** The server has changed what they show since. */
	isOutdated(): boolean {
		const [version, masterVersion] = this.versions;
		return this.data?.version !== version || this.master?.version !== masterVersion;
	}

	/** Paints nothing yet. `targets` are what effects move, each with its paragraphs that move by themselves. */
	build(
		slideHash: string,
		data: VectorPartData,
		targets: ReadonlyMap<number, readonly number[]>,
		canvasWidth: number,
		canvasHeight: number,
		master?: VectorPartData,
		masterVideoIds: ReadonlySet<number> = new Set(),
		pieces?: readonly LayerPiece[],
	): void {
		this.clear();
		Object.assign(this, { slideHash, data, master, pieces, canvasWidth, canvasHeight });
		this.versions = [data.version, master?.version];
		this.hiddenMasterObjects = masterVideosLeftOut(master, masterVideoIds);
		this.scaleX = canvasWidth / data.slideWidth;
		this.scaleY = canvasHeight / data.slideHeight;
		const piecesOf = Map.groupBy(pieces ?? [], ({ owner }) => owner);
		for (const run of splitAtMasterVideos(paintRuns(data, targets), master, masterVideoIds)) {
			const pixels = this._runPixels(data, run);
			if (!pixels) continue;
			const paragraphs = (run.owner !== undefined && targets.get(run.owner)) || [];
			this._addLayer(run, paragraphs.length ? this._pixelsWithout(data, run, paragraphs, pixels) : pixels);
			if (run.owner === undefined) continue;
			for (const paragraph of paragraphs) {
				this._addLayer(run, this._paragraphPixels(data, run.owner, paragraph, pixels), { paragraph });
			}
			const own = piecesOf.get(run.owner);
			if (own) this._addSplitLayers(run, run.owner, pixels, own);
		}
		this.unpainted = [...this.layers];
	}

	private _addLayer(run: PaintRun, pixels: Rectangle, more: Partial<TextureLayer> = {}): TextureLayer {
		const texture = RenderContextGl.bindNewTexture(this.context.getGl()!);
		const layer = { run, pixels, ownPixels: pixels, texture, bytes: 0, split: false, ...more };
		this.layers.push(layer);
		return layer;
	}

	/** The text is drawn apart from the rest of its object. */
	private _addSplitLayers(
		run: PaintRun,
		owner: number,
		runPixels: Rectangle,
		pieces: readonly LayerPiece[],
	): void {
		this.splitOwners.add(owner);
		this._addLayer(run, runPixels, { split: true });
		const cuts = new Map<number, PieceCut>();
		for (const { key, paragraph, frame } of pieces) {
			const ofParagraph = cuts.get(paragraph) ?? {
				owner,
				paragraph,
				layers: [],
				corners: [],
				painted: false,
			};
			cuts.set(paragraph, ofParagraph);
			const onCanvas = frame.scale(this.scaleX, this.scaleY);
			const corners = [
				onCanvas.apply(0, 0),
				onCanvas.apply(1, 0),
				onCanvas.apply(1, 1),
				onCanvas.apply(0, 1),
			];
			const flat = corners.flatMap(({ x, y }) => [x, y]);
			const layer = this._addLayer(run, boundsOf(flat), { split: true, piece: key, cut: ofParagraph });
			ofParagraph.layers.push(layer);
			ofParagraph.corners.push(flat);
		}
		for (const each of cuts.values()) {
			each.area = cutAround(boundsOf(each.corners.flat()), this.canvasWidth, this.canvasHeight);
		}
	}

	/** Nothing for a run that paints nothing. */
	_runPixels({ order, objects }: VectorPartData, { start, end, owner }: PaintRun): Rectangle | undefined {
		const { canvasWidth, canvasHeight, scaleX, scaleY } = this;
		if (start === 0 && owner === undefined) return [0, 0, canvasWidth, canvasHeight];
		const edges = [Infinity, Infinity, -Infinity, -Infinity];
		for (const id of order.slice(start, end)) {
			const { x, y, width, height } = objects.get(id) ?? {};
			if (x === undefined || y === undefined || width === undefined || height === undefined) continue;
			edges[0] = Math.min(edges[0], x);
			edges[1] = Math.min(edges[1], y);
			edges[2] = Math.max(edges[2], x + width);
			edges[3] = Math.max(edges[3], y + height);
		}
		if (edges[2] < edges[0]) return undefined;
		const pixels = toPixels(edges, scaleX, scaleY);
		// An effect may bring in what lies beside the slide.
		if (owner !== undefined) return cutAround(pixels, canvasWidth, canvasHeight);
		return cut(pixels, [0, 0, canvasWidth, canvasHeight]);
	}

	/** The paragraphs have layers of their own. What a text box has beside them may be as low as its title, or nothing. */
	private _pixelsWithout(
		data: VectorPartData,
		{ start, end, owner }: PaintRun,
		paragraphs: readonly number[],
		runPixels: Rectangle,
	): Rectangle {
		const primitives = data.objects.get(owner!)?.primitives;
		if (end - start > 1 || !isOnlyParagraphs(primitives)) return runPixels;
		const bands = [...collect(primitives).keys()]
			.filter((index) => !paragraphs.includes(index))
			.map((index) => this._paragraphPixels(data, owner!, index, runPixels));
		const [x, y, width] = runPixels;
		if (!bands.length) return [x, y, 1, 1];
		const top = Math.min(...bands.map(([, top]) => top));
		return [x, top, width, Math.max(...bands.map(([, top, , height]) => top + height)) - top];
	}

	/** As wide as its object: bullets stand beside the paragraph. Letters reach over its height. */
	private _paragraphPixels(
		data: VectorPartData,
		owner: number,
		paragraph: number,
		runPixels: Rectangle,
	): Rectangle {
		const bounds = collect(textEntryOf(data, owner)?.primitives)[paragraph]?.bounds;
		if (!bounds) return runPixels;
		const { scaleY } = this;
		const [, top, , bottom] = bounds;
		const overhang = (bottom - top) * PARAGRAPH_OVERHANG;
		const [x, y, width, height] = runPixels;
		const bandTop = Math.max(y, Math.floor((top - overhang) * scaleY) - MARGIN);
		const bandBottom = Math.min(y + height, Math.ceil((bottom + overhang) * scaleY) + MARGIN);
		return bandBottom > bandTop ? [x, bandTop, width, bandBottom - bandTop] : runPixels;
	}

	// --- Frames

	/** The next one that has no picture yet. True while there are more. */
	paintNext(): boolean {
		const layer = this.unpainted.shift();
		if (layer && this.data && !this.context.isDisposed()) {
			this._paint(layer, this.data);
			if (!this.unpainted.length) this._logMemory('build');
		}
		return this.unpainted.length > 0;
	}

	/** A whole one, into the texture or else onto the canvas. */
	draw(states?: DrawStates, texture?: WebGLTexture, videos?: MediaFrames): boolean {
		if (!this.begin(texture)) return false;
		this.drawLayers(states, videos);
		this.end();
		return true;
	}

	begin(texture?: WebGLTexture, clear = true): boolean {
		if (this.context.isDisposed() || !this.data) return false;
		while (this.unpainted.length) this.paintNext();
		return this.quads.begin(this.canvasWidth, this.canvasHeight, texture, clear);
	}

	/**
	 * All of them, or those of some `owners`: `undefined` among these are the ones that no effect moves, which take
	 * `restState`. The texts of the objects in `split` are drawn as their pieces.
	 */
	drawLayers(
		states?: DrawStates,
		videos?: MediaFrames,
		owners?: ReadonlySet<number | undefined>,
		restState?: DrawState,
		split?: ReadonlySet<number>,
	): void {
		const { data } = this;
		if (this.context.isDisposed() || !data) return;
		for (const layer of this.layers) {
			const { owner } = layer.run;
			if (owners && !owners.has(owner)) continue;
			if (owner === undefined) {
				this._drawLayer(layer, data, restState, videos);
				continue;
			}
			const isSplit = split?.has(owner) ?? false;
			if (layer.split !== isSplit && (layer.split || this.splitOwners.has(owner))) continue;
			const ofOwner = states?.get(owner);
			if (layer.paragraph === undefined) {
				const state = layer.piece === undefined ? ofOwner : states?.get(layer.piece);
				this._drawLayer(layer, data, state, videos);
			} else if (!ofOwner?.hidden) {
				this._drawLayer(layer, data, ofOwner?.paragraphs?.get(layer.paragraph));
			}
		}
	}

	private _drawLayer(
		layer: TextureLayer,
		data: VectorPartData,
		state: DrawState | undefined,
		videos?: MediaFrames,
	): void {
		if (state?.hidden) return;
		const isPiece = layer.piece !== undefined;
		if (!isPiece) this._takeLook(layer, data, state);
		const frames = isPiece || !videos?.size ? [] : this._framesOn(layer, data, videos);
		const holes = frames.map(({ rectangle }) => rectangle);
		const isReplaced = layer.run.end - layer.run.start === 1 && frames.some(({ isWhole }) => isWhole);
		// One that couldn't be painted would show black.
		if (layer.bytes && !isReplaced) this._drawQuad(layer.texture, layer.pixels, state, holes);
		for (const { texture, rectangle } of frames) this._drawQuad(texture, rectangle, state, []);
	}

	/** Other colours or letters need another picture. */
	private _takeLook(layer: TextureLayer, data: VectorPartData, state: DrawState | undefined): void {
		const { colorOverride, textOverride } = state ?? {};
		if (isSame(layer.colorOverride, colorOverride) && isSame(layer.textOverride, textOverride)) return;
		Object.assign(layer, { colorOverride, textOverride });
		layer.pixels = this._grownPixels(layer.ownPixels, textOverride?.sizeScale ?? 1);
		this._paint(layer, data);
	}

	/** Letters grow from some point within. */
	_grownPixels(own: Rectangle, sizeScale: number): Rectangle {
		if (!(sizeScale > 1)) return own;
		const [x, y, width, height] = own;
		const factor = 2 * sizeScale - 1;
		const [grownWidth, grownHeight] = [Math.ceil(width * factor), Math.ceil(height * factor)];
		const left = Math.floor(x - (grownWidth - width) / 2);
		const top = Math.floor(y - (grownHeight - height) / 2);
		return cutAround([left, top, grownWidth, grownHeight], this.canvasWidth, this.canvasHeight) ?? own;
	}

	/** Videos of its objects, from back to front. */
	private _framesOn({ run, paragraph }: TextureLayer, data: VectorPartData, videos: MediaFrames) {
		if (paragraph !== undefined) return [];
		const { start, end, master } = run;
		const ofMaster = master ? (this.master?.order.slice(master.start, master.end) ?? []) : [];
		return [...ofMaster, ...data.order.slice(start, end)].flatMap((id) => {
			const frame = videos.get(id);
			const texture = frame && this._uploadFrame(id, frame);
			if (!texture) return [];
			this._countVideo(id, frame);
			return [{ texture, rectangle: this.quads.frameRectangle(frame), isWhole: frame.isWhole }];
		});
	}

	private _drawQuad(
		texture: WebGLTexture,
		rectangle: Rectangle,
		{ alpha = 1, transform, clip }: DrawState = {},
		videoPlaces: readonly Rectangle[],
	): void {
		const onCanvas = transform ? this._pixelTransform(transform) : SlideQuadsGl.identity;
		// The picture below a video has its first frame, which would show through.
		const holes = alpha < 1 ? videoPlaces : [];
		const isCut = clip !== undefined || holes.length > 0;
		if (isCut) this._stencil(clip, holes, onCanvas);
		this.quads.drawQuad(texture, rectangle, alpha, onCanvas);
		if (isCut) this._stopStencil();
	}

	/** Of twips, as pixels see it. */
	_pixelTransform({ a, b, c, d, e, f }: Matrix2D): Transform {
		const { scaleX, scaleY } = this;
		return [a, (b * scaleY) / scaleX, 0, (c * scaleX) / scaleY, d, 0, e * scaleX, f * scaleY, 1];
	}

	end(): void {
		this.quads.end();
	}

	// --- Memory

	get textureMemory(): number {
		return this.textureBytes;
	}

	_count(more: number): void {
		this.textureBytes += more;
		VectorSlideLayers.allTextureBytes += more;
	}

	private _countVideo(id: number, { source }: ShownFrame): void {
		const { videoWidth, displayWidth, width = 0 } = source as Partial<HTMLVideoElement & VideoFrame>;
		const { videoHeight, displayHeight, height = 0 } = source as Partial<HTMLVideoElement & VideoFrame>;
		const bytes = (videoWidth ?? displayWidth ?? width) * (videoHeight ?? displayHeight ?? height) * 4;
		this._count(bytes - (this.videoBytes.get(id) ?? 0));
		this.videoBytes.set(id, bytes);
	}

	private _logMemory(step: string): void {
		const [own, all] = [this.textureBytes, VectorSlideLayers.allTextureBytes].map((bytes) =>
			(bytes / MEGABYTE).toFixed(1),
		);
		app.console.debug(
			`VectorSlideLayers.${step}: ${this.layers.length} layers, ${own} MB of textures, ${all} MB in all layers`,
		);
	}

	/** What they show has changed: they are built anew before they are drawn again. */
	invalidate(): void {
		this.clear();
	}

	clear(): void {
		for (const { texture } of this.layers) this.context.deleteTexture(texture);
		this.quads.clearFrames();
		this._count(-this.textureBytes);
		this.videoBytes.clear();
		this.layers = [];
		this.unpainted = [];
		this.splitOwners.clear();
		this.pieces = this.slideHash = this.data = this.master = undefined;
		this.hiddenMasterObjects = new Set();
	}

	dispose(): void {
		this.clear();
		this._logMemory('dispose');
		this.quads.dispose();
		const gl = this.context.getGl();
		gl?.deleteProgram(this.stencilProgram);
		gl?.deleteVertexArray(this.stencilArray);
		gl?.deleteBuffer(this.stencilBuffer);
	}
}

function isSame(one: object | undefined, other: object | undefined): boolean {
	return one === other || JSON.stringify(one) === JSON.stringify(other);
}
