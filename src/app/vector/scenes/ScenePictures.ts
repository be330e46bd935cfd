/**
 * Pictures of 3D scenes that the server draws, for pages that don't draw them here. The server's first picture of a scene
 * comes with its page, in one size. Where that is too coarse, or so large that thin lines fade, others are asked for: one
 * of the whole scene, and tiles over what is in sight where that would get too large. On slow lines smaller ones come
 * first.
 *
 * The longer side of a picture is a power of √2, its step, so that all views ask for the same few.
 */

import { app } from '../../../core/app';
import { Matrix2D } from '../../../geometry/Matrix2D';
import { partSeen, type SeenPart } from '../../../geometry/scenes/seenPart';
import { scenePictureRequest, type VectorGraphics } from '../../../protocol/vectors/pages';
import type { ScenePiece, ScenePlacement } from '../../../vector/pictures/scenePictures';

type Key = string | number;
type Place = readonly [left: number, top: number, right: number, bottom: number];
type Size = readonly [width: number, height: number];
type Proportions = Pick<ScenePlacement, 'twipsWidth' | 'twipsHeight'>;

const WHOLE: Place = [0, 0, 1, 1];
const BYTES_PER_PIXEL = 4;

/** One that is wanted. */
interface Wanted {
	name: string;
	place: Place;
	size: Size;
	isWhole: boolean;
}

interface Kept extends ScenePiece {
	key: Key;
	image: ImageBitmap;
	place: Place;
	whole: boolean;
	bytes: number;
	/** The higher, the later. */
	used: number;
}

interface Request extends Wanted {
	key: Key;
	sentAt: number;
}

/** What the last drawing of a scene wanted: none of it is let go meanwhile. */
interface Use {
	names: ReadonlySet<string>;
	bytes: number;
	at: number;
}

/** A scene whose picture may be fetched before it is drawn. */
export interface SceneToFetch extends Proportions {
	key: Key;
	/** The pixels of the picture that came with the page. */
	pictureWidth: number;
	pictureHeight: number;
}

export class ScenePictures {
	/** The most bytes that all take together. */
	static readonly budget = 64 * 1024 * 1024;
	static readonly twipsPerPixel = 15;
	static readonly tileSide = 512;
	/** Milliseconds. */
	static readonly requestTimeout = 10_000;
	/** Milliseconds that pictures may take to come before smaller ones are asked for first. */
	static readonly target = 300;
	/** Steps. */
	static readonly mostReduction = 4;
	/** Pixels: what fewer take says nothing about a line. */
	static readonly fewestMeasured = 16_384;

	private mostPixels = 562_500;
	/** In percent: beyond it no picture gets sharper. */
	private mostZoom = 400;

	private readonly pieces = new Map<string, Kept>();
	private readonly requests = new Map<string, Request>();
	private readonly uses = new Map<Key, Use>();
	private readonly withoutScene = new Set<Key>();
	private readonly fetchedAhead = new Set<Key>();
	private useCount = 0;
	private bytes = 0;

	// Milliseconds.
	private drawPerPixel = 0;
	private linePerPixel = 0;
	private roundTrip = Infinity;
	private lastAnswer = 0;

	constructor(
		private readonly send: (message: string) => void,
		private readonly loaded: () => void,
	) {}

	/** Each where it is given. */
	takeLimits({ mostPixels = 0, mostZoom = 0 }: { mostPixels?: number; mostZoom?: number }): void {
		if (mostPixels > 0) this.mostPixels = mostPixels;
		if (mostZoom > 0) this.mostZoom = mostZoom;
	}

	// --- What is drawn over the first picture

	readonly piecesFor = (key: Key, where: ScenePlacement): ScenePiece[] => {
		const wanted = this.stepFor(key, where);
		if (wanted === undefined) {
			this.uses.delete(key);
			return [];
		}
		const part = partSeen(where.toDevice, where.deviceWidth, where.deviceHeight);
		const room = ScenePictures.budget - this.bytesOfOthers(key);
		let step = wanted;
		while (step > 0 && bytesOf(this.piecesAt(key, step, where, part)) > room) step--;

		const sharp = this.piecesAt(key, step, where, part);
		const reduction = this.reduction(step, where, part);
		const first = reduction ? this.piecesAt(key, step - reduction, where, part) : [];
		const ring = this.ringAt(key, step, where, part);
		const withRing = bytesOf([...sharp, ...ring]) <= room ? ring : [];
		const held = [...first, ...sharp, ...withRing];
		const names = new Set(held.map(({ name }) => name));
		this.uses.set(key, { names, bytes: bytesOf([...sharp, ...withRing]), at: performance.now() });

		const isThere = ({ name }: Wanted) => this.pieces.has(name);
		if (reduction && !sharp.every(isThere)) {
			this.ask(key, first);
			if (first.every(isThere) && this.isIdle()) this.ask(key, sharp);
			return [...this.found(key, first), ...this.found(key, sharp, false)];
		}
		this.ask(key, sharp);
		if (sharp.every(isThere)) this.ask(key, withRing);
		return this.found(key, sharp);
	};

	/** Those that are there. Another picture of the whole stands in for one that isn't. */
	private found(key: Key, wanted: readonly Wanted[], withStandIn = true): ScenePiece[] {
		const found = wanted.flatMap(({ name }) => this.pieces.get(name) ?? []);
		if (withStandIn && !found[0]?.whole) {
			const wholes = [...this.pieces.values()].filter((piece) => piece.key === key && piece.whole);
			const largest = wholes.reduce<Kept | undefined>(
				(best, piece) => (best && best.bytes >= piece.bytes ? best : piece),
				undefined,
			);
			if (largest) found.unshift(largest);
		}
		for (const piece of found) piece.used = ++this.useCount;
		return found;
	}

	/** Nothing where the first picture serves. */
	private stepFor(key: Key, where: ScenePlacement): number | undefined {
		const { toDevice, twipsWidth, twipsHeight, fallbackWidth, fallbackHeight, pixelRatio } = where;
		if (this.withoutScene.has(key) || !(twipsWidth > 0 && twipsHeight > 0)) return undefined;
		const shown = Math.max(Math.hypot(toDevice.a, toDevice.b), Math.hypot(toDevice.c, toDevice.d));
		const atMostZoom = Math.max(twipsWidth, twipsHeight) * (this.mostZoom / 100) * pixelRatio;
		const longest = Math.min(shown, atMostZoom / ScenePictures.twipsPerPixel);
		if (!(longest > 0)) return undefined;
		const need = longest / Math.max(fallbackWidth, fallbackHeight);
		if (need > Math.SQRT1_2 && need <= 1.1) return undefined;
		return Math.max(0, Math.ceil(2 * Math.log2(longest)));
	}

	/** The picture of the whole, then the tiles in sight where it can't be as large as that. */
	private piecesAt(key: Key, step: number, where: Proportions, part: SeenPart | undefined): Wanted[] {
		const wholeStep = this.wholeStepOf(step, where);
		const name = `w:${key}:${wholeStep}`;
		const whole = {
			name,
			place: WHOLE,
			size: pixelsOf(ScenePictures.sizeOf(wholeStep, where)),
			isWhole: true,
		};
		return step > wholeStep && part ? [whole, ...this.tilesAt(key, step, where, part)] : [whole];
	}

	/** Those one further out. */
	private ringAt(key: Key, step: number, where: Proportions, part: SeenPart | undefined): Wanted[] {
		if (!part || step <= this.wholeStepOf(step, where)) return [];
		const inSight = new Set(this.tilesAt(key, step, where, part).map(({ name }) => name));
		return this.tilesAt(key, step, where, part, 1).filter(({ name }) => !inSight.has(name));
	}

	private tilesAt(
		key: Key,
		step: number,
		where: Proportions,
		{ left, top, right, bottom }: SeenPart,
		beyond = 0,
	): Wanted[] {
		const [width, height] = ScenePictures.sizeOf(step, where);
		const side = Math.min(ScenePictures.tileSide, Math.floor(Math.sqrt(this.mostPixels)));
		const [columns, rows] = [Math.ceil(width / side), Math.ceil(height / side)];
		const range = (from: number, to: number, count: number) => {
			const first = Math.max(0, Math.floor(from * count) - beyond);
			const last = Math.min(count, Math.ceil(to * count) + beyond) - 1;
			return Array.from({ length: Math.max(0, last - first + 1) }, (_, at) => first + at);
		};
		return range(top, bottom, rows).flatMap((row) =>
			range(left, right, columns).map((column) => {
				const [x, y] = [Math.min(1, (column + 1) / columns), Math.min(1, (row + 1) / rows)];
				return {
					name: `t:${key}:${step}:${column}:${row}`,
					place: [column / columns, row / rows, x, y] as const,
					size: pixelsOf([width / columns, height / rows]),
					isWhole: false,
				};
			}),
		);
	}

	private wholeStepOf(step: number, where: Proportions): number {
		let whole = step;
		const pixels = () => ScenePictures.sizeOf(whole, where).reduce((across, down) => across * down);
		while (whole > 0 && pixels() > this.mostPixels) whole--;
		return whole;
	}

	/** By how many steps smaller pictures come first. */
	private reduction(step: number, where: ScenePlacement, part: SeenPart | undefined): number {
		const perPixel = this.drawPerPixel + this.linePerPixel;
		if (!(perPixel > 0)) return 0;
		const first = Math.max(where.fallbackWidth, where.fallbackHeight);
		const { left, top, right, bottom } = part ?? { left: 0, top: 0, right: 0, bottom: 0 };
		const takes = (reduced: number) => {
			const whole = this.wholeStepOf(reduced, where);
			const pixelsAt = (at: number) =>
				ScenePictures.sizeOf(at, where).reduce((across, down) => across * down);
			const tiles = reduced > whole ? pixelsAt(reduced) * (right - left) * (bottom - top) : 0;
			return perPixel * (pixelsAt(whole) + tiles);
		};
		let by = 0;
		while (
			by < ScenePictures.mostReduction &&
			takes(step - by) > ScenePictures.target &&
			Math.max(...ScenePictures.sizeOf(step - by - 1, where)) > 1.1 * first
		) {
			by++;
		}
		return by;
	}

	/** Together, scenes that show stay within the budget: else they would take turns at being asked for, for ever. */
	private bytesOfOthers(key: Key): number {
		return this.recentUses().reduce((sum, [other, { bytes }]) => (other === key ? sum : sum + bytes), 0);
	}

	/** Of the scenes that were drawn a moment ago: all that show are drawn again with each picture that comes. */
	private recentUses(): [Key, Use][] {
		const now = performance.now();
		return [...this.uses].filter(([, { at }]) => now - at < ScenePictures.requestTimeout);
	}

	/** Of the pictures of a step, not yet in whole pixels. */
	static sizeOf(step: number, { twipsWidth, twipsHeight }: Proportions): Size {
		const longer = Math.SQRT2 ** step;
		return twipsWidth >= twipsHeight
			? [longer, (longer * twipsHeight) / twipsWidth]
			: [(longer * twipsWidth) / twipsHeight, longer];
	}

	// --- Asking, and the answers

	private ask(key: Key, wanted: readonly Wanted[]): void {
		const now = performance.now();
		for (const piece of wanted) {
			const { name, size, place, isWhole } = piece;
			if (this.pieces.has(name) || size.some((side) => side < 1)) continue;
			const known = this.requests.get(name);
			if (known && now - known.sentAt < ScenePictures.requestTimeout) continue;
			this.requests.set(name, { ...piece, key, sentAt: now });
			this.send(scenePictureRequest(key, size, isWhole ? undefined : place));
		}
	}

	/** What was asked for went nowhere, or the answers did: it is asked for again once it is drawn. */
	forgetRequests(): void {
		this.requests.clear();
		this.fetchedAhead.clear();
	}

	/** Whether no picture is on its way. */
	isIdle(): boolean {
		const now = performance.now();
		return ![...this.requests.values()].some(({ sentAt }) => now - sentAt < ScenePictures.requestTimeout);
	}

	/** One without bytes says that there is no such scene: the first picture of it stays. */
	async handle(answer: VectorGraphics & { bytes?: Uint8Array }): Promise<void> {
		const { picture: key, bytes, mime } = answer;
		if (key === undefined) return;
		const request = this.requestOf(answer);
		if (!bytes?.length) {
			this.withoutScene.add(key);
			for (const [name, other] of this.requests) if (`${other.key}` === `${key}`) this.requests.delete(name);
			return;
		}
		// Nobody waits for it any more.
		if (!request) return;
		this.measure(request, answer);
		let image: ImageBitmap;
		try {
			image = await createImageBitmap(new Blob([bytes as BlobPart], { type: mime }));
		} catch {
			app.console.warn(`A picture of a 3D scene is damaged: ${key}`);
			return;
		}
		// It may have come twice, or the document was closed meanwhile.
		if (this.requests.get(request.name) !== request) {
			image.close();
			return;
		}
		this.requests.delete(request.name);
		this.keep(request, image);
		this.loaded();
	}

	/** By what it shows: an answer may come late, or never. */
	private requestOf({ picture, place = WHOLE, width, height }: VectorGraphics): Request | undefined {
		const shown = place.length === 4 ? place : WHOLE;
		return [...this.requests.values()].find(
			(request) =>
				`${request.key}` === `${picture}` &&
				request.place.every((side, at) => Math.abs(side - shown[at]) < 1e-6) &&
				(width === undefined || width === request.size[0]) &&
				(height === undefined || height === request.size[1]),
		);
	}

	private measure(
		{ sentAt, size }: Request,
		{ ms = 0, width = size[0], height = size[1] }: VectorGraphics,
	): void {
		const now = performance.now();
		// They come one after another.
		const took = now - Math.max(sentAt, this.lastAnswer);
		this.lastAnswer = now;
		const travelled = Math.max(0, took - ms);
		this.roundTrip = Math.min(this.roundTrip, travelled);
		const pixels = width * height;
		if (pixels < ScenePictures.fewestMeasured) return;
		const average = (before: number, value: number) => (before ? (before + value) / 2 : value);
		if (ms > 0) this.drawPerPixel = average(this.drawPerPixel, ms / pixels);
		this.linePerPixel = average(this.linePerPixel, (travelled - this.roundTrip) / pixels);
	}

	private keep({ key, name, place, isWhole }: Request, image: ImageBitmap): void {
		this.letGo(name);
		const bytes = image.width * image.height * BYTES_PER_PIXEL;
		this.pieces.set(name, { key, image, place, whole: isWhole, bytes, used: ++this.useCount });
		this.bytes += bytes;
		const inUse = new Set([name, ...this.recentUses().flatMap(([, { names }]) => [...names])]);
		const oldestFirst = [...this.pieces].sort(([, one], [, other]) => one.used - other.used);
		for (const [old] of oldestFirst) {
			if (this.bytes <= ScenePictures.budget) return;
			if (!inUse.has(old)) this.letGo(old);
		}
	}

	private letGo(name: string): void {
		const piece = this.pieces.get(name);
		if (!piece) return;
		piece.image.close();
		this.bytes -= piece.bytes;
		this.pieces.delete(name);
	}

	/** The document is closed, or all of it may have changed. */
	drop(): void {
		for (const name of [...this.pieces.keys()]) this.letGo(name);
		this.uses.clear();
		this.forgetRequests();
	}

	// --- Ahead of the drawing

	/**
	 * Asks for the picture of the first scene that needs one, or of all; false where none does. What is fetched so never
	 * takes the room of what is drawn.
	 */
	fetchAhead(
		scenes: readonly SceneToFetch[],
		devicePerTwip: number,
		pixelRatio: number,
		every = false,
	): boolean {
		if (!every && this.bytes > ScenePictures.budget / 2) return false;
		const isKnown = ({ key }: { key: Key }) =>
			this.fetchedAhead.has(key) ||
			[...this.pieces.values(), ...this.requests.values()].some((other) => other.key === key);
		const needed = scenes.flatMap((scene) => {
			const whole = isKnown(scene) ? undefined : this.wholeFor(scene, devicePerTwip, pixelRatio);
			return whole ? [{ key: scene.key, whole }] : [];
		});
		for (const { key, whole } of every ? needed : needed.slice(0, 1)) {
			this.fetchedAhead.add(key);
			this.ask(key, [whole]);
		}
		return needed.length > 0;
	}

	/** The picture of the whole scene that a view at this scale needs. */
	wholeFor(scene: SceneToFetch, devicePerTwip: number, pixelRatio: number): Wanted | undefined {
		const { key, twipsWidth, twipsHeight, pictureWidth, pictureHeight } = scene;
		const step = this.stepFor(key, {
			toDevice: new Matrix2D(twipsWidth * devicePerTwip, 0, 0, twipsHeight * devicePerTwip, 0, 0),
			...{ deviceWidth: 0, deviceHeight: 0, fallbackWidth: pictureWidth, fallbackHeight: pictureHeight },
			...{ twipsWidth, twipsHeight, pixelRatio },
		});
		return step === undefined ? undefined : this.piecesAt(key, step, scene, undefined)[0];
	}
}

function pixelsOf([width, height]: Size): Size {
	return [Math.round(width), Math.round(height)];
}

function bytesOf(pieces: readonly Wanted[]): number {
	return pieces.reduce((sum, { size: [width, height] }) => sum + width * height * BYTES_PER_PIXEL, 0);
}
