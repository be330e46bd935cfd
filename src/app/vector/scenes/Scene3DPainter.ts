/**
 * Draws 3D scenes in place of the server's pictures of them: those of pages only while it is switched on, those of
 * dialogs wherever there is a GPU context. Each drawing answers whether it could; where it couldn't, the server's picture
 * shows.
 */

import { app } from '../../../core/app';
import { Matrix2D } from '../../../geometry/Matrix2D';
import type { Matrix3D } from '../../../geometry/Matrix3D';
import { liesIn, type ScenePage, sceneKind, takes, viewAfter } from '../../../geometry/scenes/scenes';
import { inPixels, partSeen } from '../../../geometry/scenes/seenPart';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import type { Scene } from '../../../protocol/vectors/primitives';
import { type Context, keepState } from '../../../vector/canvases';
import { matrixOf } from '../../../vector/effects/scratch';
import type { BitmapLookup } from '../../../vector/VectorPrimitiveRenderer';
import { vectorChanges } from '../VectorChangeListeners';
import type { VectorPartData } from '../VectorPartData';
import { KeptPictures } from './KeptPictures';
import { paint } from './paint';
import { drawingOf } from './SceneDrawing';
import { SceneGpu } from './SceneGpu';

/** Pixels: what spans more is stretched. */
const LONGEST_SIDE = 4096;
/** On the page of a scene that comes as one drawing. */
const PRIMITIVE_SCENE_ID = 1;

export class Scene3DPainter {
	private static drawsHere = false;
	private static switches = 0;
	private static readonly beforeSwitchListeners = new Set<(on: boolean) => void>();

	/** Null where there can be none; not there as long as nobody has tried. */
	private static gpu?: SceneGpu | null;
	private static readonly pictures = new KeptPictures();
	/** The one of the last drawing: a drag has none of its own. */
	private static imageFor?: BitmapLookup;

	/** Null for those that hold nothing. */
	private static readonly primitivePages = new WeakMap<Scene, VectorPartData | null>();
	private static primitivePagesMade = 0;
	/** Scenes that can't be drawn: each is worth one line in the log. */
	private static readonly broken = new Set<string>();

	// --- The switch, and the GPU context

	/** Whether the scenes of pages are drawn here. */
	static setOn(on: boolean): void {
		if (on === Scene3DPainter.drawsHere) return;
		for (const listener of Scene3DPainter.beforeSwitchListeners) listener(on);
		Scene3DPainter.drawsHere = on;
		Scene3DPainter.gpu?.geometry.forget(() => true);
		Scene3DPainter.countSwitch();
	}

	static isOn(): boolean {
		return Scene3DPainter.drawsHere && Scene3DPainter.canDraw();
	}

	static canDraw(): boolean {
		return Scene3DPainter.context() !== undefined;
	}

	/** Told of the new state while the old one holds. */
	static beforeSwitch(listener: (on: boolean) => void): void {
		Scene3DPainter.beforeSwitchListeners.add(listener);
	}

	/** Grows whenever the same scene may look different. */
	static version(): number {
		return Scene3DPainter.switches;
	}

	private static countSwitch(): void {
		Scene3DPainter.switches++;
		Scene3DPainter.pictures.clear();
		vectorChanges.fire([]);
		app.sectionContainer?.requestReDraw();
	}

	private static context(): SceneGpu | undefined {
		if (Scene3DPainter.gpu === undefined) {
			const gpu = SceneGpu.make();
			Scene3DPainter.gpu = gpu ?? null;
			if (gpu) Scene3DPainter.follow(gpu);
		}
		const { gpu } = Scene3DPainter;
		return gpu?.isLost ? undefined : (gpu ?? undefined);
	}

	/** A card may be reset, or taken by others. The context that comes back lacks everything, so another one is made. */
	private static follow(gpu: SceneGpu): void {
		const changed = (isThere: boolean) => {
			if (Scene3DPainter.gpu !== gpu) return;
			if (Scene3DPainter.drawsHere) {
				for (const listener of Scene3DPainter.beforeSwitchListeners) listener(isThere);
			}
			if (isThere) Scene3DPainter.gpu = undefined;
			Scene3DPainter.countSwitch();
		};
		gpu.surface.addEventListener('webglcontextlost', (event) => {
			// Else it never comes back.
			event.preventDefault();
			changed(false);
		});
		gpu.surface.addEventListener('webglcontextrestored', () => changed(true));
	}

	// --- Drawing

	/**
	 * A scene of a page. `onThePage` takes the page to pixels of the canvas. With `only`, nothing but these objects and
	 * what is in them.
	 */
	static drawInto(
		context: Context,
		data: ScenePage,
		sceneId: number,
		onThePage: Matrix2D,
		imageFor?: BitmapLookup,
		only?: readonly number[],
	): boolean {
		Scene3DPainter.imageFor = imageFor;
		try {
			return Scene3DPainter.draw(context, data, sceneId, onThePage, only);
		} catch (failure) {
			const name = `${data.partId} ${sceneId}`;
			if (!Scene3DPainter.broken.has(name)) {
				app.console.warn(`Scene3DPainter: scene ${sceneId} can not be drawn:`, failure);
			}
			Scene3DPainter.broken.add(name);
			return false;
		}
	}

	private static draw(
		context: Context,
		data: ScenePage,
		sceneId: number,
		onThePage: Matrix2D,
		only?: readonly number[],
	): boolean {
		if (!takes(data, sceneId)) return false;
		const placement = Matrix2D.fromArray(data.objects.get(sceneId)?.scene3D?.placement);
		if (!placement?.toArray().every(Number.isFinite)) throw new Error('It has no place on its page.');
		const onTheDevice = placement.then(onThePage);
		const seen = partSeen(onTheDevice, context.canvas.width, context.canvas.height);
		if (!seen) return true;
		const gpu = Scene3DPainter.context();
		if (!gpu) return false;

		const { part, width, height } = inPixels(seen, onTheDevice, LONGEST_SIDE);
		const shown = data.order.filter((id) => liesIn(data, id, sceneId)).map((id) => data.objects.get(id));
		const { left, top, right, bottom } = part;
		const name = JSON.stringify([data.partId, sceneId, left, top, right, bottom, width, height, only]);
		const picture = Scene3DPainter.pictures.take(name, shown, width, height, () => {
			const drawing = drawingOf(gpu.geometry, data, sceneId, only);
			if (!drawing) throw new Error('It has no view.');
			const isComplete = paint(gpu, drawing, part, width, height, Scene3DPainter.imageFor);
			return { surface: gpu.surface, isComplete };
		});
		keepState(context, () => {
			const { a, b, c, d, e, f } = onTheDevice;
			context.setTransform(a, b, c, d, e, f);
			context.imageSmoothingEnabled = true;
			context.imageSmoothingQuality = 'high';
			context.drawImage(picture, 0, 0, width, height, left, top, right - left, bottom - top);
		});
		return true;
	}

	/** While something in a scene is dragged. `turned` has the transforms that it sets; the scene fits its view to them. */
	static drawTurned(
		context: Context,
		data: VectorPartData,
		sceneId: number,
		turned: ReadonlyMap<number, Matrix3D>,
		objectIds?: readonly number[],
	): boolean {
		const page = Scene3DPainter.isOn() && withTheTransforms(data, sceneId, turned);
		if (!page) return false;
		const onThePage = matrixOf(context.getTransform());
		return Scene3DPainter.drawInto(context, page, sceneId, onThePage, Scene3DPainter.imageFor, objectIds);
	}

	/** A scene within the drawing of another object, such as a shape that is drawn out. */
	static drawPrimitive(context: Context, scene: Scene, imageFor?: BitmapLookup): boolean {
		return Scene3DPainter.isOn() && Scene3DPainter.drawScene(context, scene, imageFor);
	}

	/** The scene of a control that the server paints, in pixels of its picture. */
	static drawControlScene(context: Context, scene: Scene): boolean {
		return Scene3DPainter.drawScene(context, scene);
	}

	private static drawScene(context: Context, scene: Scene, imageFor?: BitmapLookup): boolean {
		const page = Scene3DPainter.pageOf(scene);
		const onThePage = matrixOf(context.getTransform());
		return !!page && Scene3DPainter.drawInto(context, page, PRIMITIVE_SCENE_ID, onThePage, imageFor);
	}

	/** A page with nothing but this scene on it, made once. */
	static pageOf(scene: Scene): VectorPartData | undefined {
		const known = Scene3DPainter.primitivePages.get(scene);
		if (known !== undefined) return known ?? undefined;
		const page = Scene3DPainter.makePage(scene);
		Scene3DPainter.primitivePages.set(scene, page ?? null);
		return page;
	}

	private static makePage({ scene3D, primitives3D }: Scene): VectorPartData | undefined {
		if (!scene3D || !primitives3D?.length) return undefined;
		const entries: VectorEntry[] = [
			{ id: PRIMITIVE_SCENE_ID, objectKind: sceneKind, scene3D },
			...primitives3D.map((solid, at) => ({
				id: PRIMITIVE_SCENE_ID + 1 + at,
				parent: PRIMITIVE_SCENE_ID,
				transform3D: solid.toScene,
				primitives3D: [solid],
			})),
		];
		return {
			partId: `scene primitive ${++Scene3DPainter.primitivePagesMade}`,
			...{ mode: 0, epoch: 0, version: 0, slideWidth: 0, slideHeight: 0 },
			objects: new Map(entries.map((entry) => [entry.id, entry])),
			order: entries.map(({ id }) => id),
		};
	}
}

/** The page of a scene after a change, as the server will send it. */
function withTheTransforms(
	data: VectorPartData,
	sceneId: number,
	turned: ReadonlyMap<number, Matrix3D>,
): VectorPartData | undefined {
	const scene3D = viewAfter(data, sceneId, turned);
	const scene = data.objects.get(sceneId);
	if (!scene3D || !scene) return undefined;
	const objects = new Map(data.objects);
	for (const [id, transform] of turned) {
		const entry = objects.get(id);
		if (entry && id !== sceneId) objects.set(id, { ...entry, transform3D: transform.toArray() });
	}
	objects.set(sceneId, { ...scene, scene3D });
	return { ...data, objects };
}
