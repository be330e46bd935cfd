/**
 * Drags out a shape of the shapes grid, which shows as the server will make it. How it does that, the server tells once;
 * all modes find it here. Looks hold for one style of new shapes: when that changes, they are others.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import { outlineOf } from '../../geometry/paths/PathGeometry';
import type { Range2D } from '../../geometry/Range2D';
import { commandValuesRequest } from '../../protocol/input';
import {
	SHAPE_GHOST_COMMAND,
	type ShapeGhost,
	type ShapeStyleKey,
	STYLE_KEY_COMMAND,
	shapeGhostRequest,
} from '../../protocol/objects/creating';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Transform } from '../../protocol/vectors/primitives';
import { Interaction } from '../Interaction';
import { currentPart, objectOf } from '../objects/page';
import { RenderGeometrySection } from '../objects/RenderGeometrySection';
import { selection } from '../selection';
import { ClassicCreateContext, type EngineArguments } from './ClassicCreateContext';
import { ReservedObjectIds } from './ReservedObjectIds';
import { firstRunOf, lookOf, type ShapeLook } from './ShapeLook';
import { ShapeLookStore } from './ShapeLookStore';
import { beginTheEdit, moved } from './textEdits';

interface MadeHere {
	id: number;
	partId: string;
	look: ShapeLook;
	/** Where it was made. */
	box: Range2D;
	madeAt: Matrix2D;
}

/** How far a matrix may be off and still neither turn nor slant. */
const STRAIGHT = 0.000001;

export class ClassicShapeCreateContext extends ClassicCreateContext {
	static readonly shapeGroups = [
		'BasicShapes',
		'SymbolShapes',
		'ArrowShapes',
		'StarShapes',
		'CalloutShapes',
		'FlowChartShapes',
	];

	/** By their commands, all of one style. */
	static library = new Map<string, ShapeLook>();
	/** Empty until the server has told it. */
	static styleKey = '';
	/** Only these are stored. */
	static used = new Set<string>();
	static askedAhead = new Set<string>();
	/** Otherwise each mode asks anew. */
	static keeping = true;
	static followingTheGhosts = false;
	/** The last one, until somebody writes. */
	static madeHere: MadeHere | null = null;
	/** The mode for text boxes has a look of its own, which holds also while none are kept. */
	static onTextLook?: (look: ShapeLook | null) => void;

	ghost: ShapeLook | null = null;
	asWideAsHigh = false;

	static makes(command: string): boolean {
		const dot = command.indexOf('.');
		return dot > 0 && ClassicShapeCreateContext.shapeGroups.includes(command.slice(0, dot));
	}

	// --- What shapes look like

	/** Asked for where nobody has, yet. */
	static knownLook(command: string): ShapeLook | undefined {
		ClassicShapeCreateContext.followTheGhosts();
		const { library, askedAhead } = ClassicShapeCreateContext;
		const look = library.get(command);
		if (!look && !askedAhead.has(command)) ClassicShapeCreateContext.ask(command);
		return look;
	}

	/** For who is about to choose it. */
	static lookAhead(command: string): void {
		const { library, askedAhead, keeping, makes } = ClassicShapeCreateContext;
		if (!makes(command) || !RenderGeometrySection.answersPointer() || !keeping) return;
		if (library.has(command) || askedAhead.has(command)) return;
		ClassicShapeCreateContext.learnTheKey();
		ReservedObjectIds.keepEnough();
		ClassicShapeCreateContext.ask(command);
	}

	static learnTheKey(): void {
		ClassicShapeCreateContext.followTheGhosts();
		if (!ClassicShapeCreateContext.styleKey) askForTheKey();
	}

	/** Its look holds over documents, too. */
	static made(command: string): void {
		ClassicShapeCreateContext.used.add(command);
		ClassicShapeCreateContext.storeTheUsed();
	}

	static keepTheLooks(keep: boolean): void {
		ClassicShapeCreateContext.keeping = keep;
		if (keep) return;
		ClassicShapeCreateContext.forgetTheLooks();
		ShapeLookStore.clear();
	}

	static forgetTheLooks(): void {
		ClassicShapeCreateContext.library = new Map();
		ClassicShapeCreateContext.onTextLook?.(null);
		ClassicShapeCreateContext.used = new Set();
		ClassicShapeCreateContext.askedAhead = new Set();
	}

	private static ask(command: string): void {
		ClassicShapeCreateContext.askedAhead.add(command);
		app.socket.sendMessage(commandValuesRequest.write({ command: shapeGhostRequest(command) }));
	}

	private static storeTheUsed(): void {
		const { keeping, styleKey, library, used } = ClassicShapeCreateContext;
		if (!keeping || !styleKey) return;
		ShapeLookStore.save(styleKey, new Map([...library].filter(([command]) => used.has(command))));
	}

	private static followTheGhosts(): void {
		if (ClassicShapeCreateContext.followingTheGhosts) return;
		ClassicShapeCreateContext.followingTheGhosts = true;
		app.map.on('commandstatechanged', ({ commandName, state }) => {
			if (commandName === STYLE_KEY_COMMAND) ClassicShapeCreateContext.takeTheKey(state);
		});
		app.map.on('commandvalues', ({ commandName, commandValues }) => {
			if (commandName === STYLE_KEY_COMMAND) {
				ClassicShapeCreateContext.takeTheKey((commandValues as Partial<ShapeStyleKey> | null)?.styleKey);
			} else if (commandName === SHAPE_GHOST_COMMAND) {
				ClassicShapeCreateContext.takeTheAnswer((commandValues ?? {}) as Partial<ShapeGhost>);
			}
		});
		// What was asked before the line dropped isn't answered any more.
		app.map.on('statusindicator', ({ statusType }) => {
			if (statusType !== 'reconnected') return;
			ClassicShapeCreateContext.askedAhead.clear();
			const mode = Interaction.modeOn();
			if (mode instanceof ClassicShapeCreateContext && !mode.ghost) ClassicShapeCreateContext.ask(mode.shape);
		});
	}

	private static takeTheAnswer(values: Partial<ShapeGhost>): void {
		const { shape } = values;
		ClassicShapeCreateContext.takeTheKey(values.styleKey, shape);
		const { keeping, library, used } = ClassicShapeCreateContext;
		const look = lookOf(values);
		if (look && shape) {
			if (keeping) {
				library.set(shape, look);
				if (used.has(shape)) ClassicShapeCreateContext.storeTheUsed();
			}
			if (shape === ClassicCreateContext.text) ClassicShapeCreateContext.onTextLook?.(look);
		}
		const mode = Interaction.modeOn();
		if (mode instanceof ClassicShapeCreateContext) mode.takeTheGhost(values);
	}

	/** `told` is the command whose look of that style comes with it. */
	private static takeTheKey(key: unknown, told?: string): void {
		if (!key || typeof key !== 'string' || key === ClassicShapeCreateContext.styleKey) return;
		ClassicShapeCreateContext.styleKey = key;
		ClassicShapeCreateContext.forgetTheLooks();
		if (ClassicShapeCreateContext.keeping) {
			ClassicShapeCreateContext.library = ShapeLookStore.load(key);
			ClassicShapeCreateContext.used = new Set(ClassicShapeCreateContext.library.keys());
		}
		const mode = Interaction.modeOn();
		if (mode instanceof ClassicShapeCreateContext && mode.shape !== told)
			ClassicShapeCreateContext.ask(mode.shape);
	}

	// --- The mode

	override started(): void {
		super.started();
		ClassicShapeCreateContext.followTheGhosts();
		const look = ClassicShapeCreateContext.library.get(this.shape);
		if (look) {
			this.takeTheLook(look);
			askForTheKey();
		} else ClassicShapeCreateContext.ask(this.shape);
	}

	takeTheGhost(values: Partial<ShapeGhost>): void {
		if (values.shape !== this.shape) return;
		const look = lookOf(values);
		if (look) this.takeTheLook(look);
		app.sectionContainer.requestReDraw();
	}

	private takeTheLook(look: ShapeLook): void {
		this.ghost = look;
		this.asWideAsHigh = look.asWideAsHigh;
	}

	override asWideAsHighByItself(): boolean {
		return this.asWideAsHigh;
	}

	override ownSize(): { width: number; height: number } {
		return this.ghost?.box ?? super.ownSize();
	}

	override drawTheObject(context: CanvasRenderingContext2D, box: Range2D, whole: boolean): boolean {
		const page = currentPart();
		if (!this.ghost || !page) return false;
		if (!whole) context.globalAlpha = 0.5;
		const matrix = this.mappingOnto(box).toArray();
		const shape: Transform = { type: 'transform', matrix, children: this.ghost.primitives };
		RenderManager.renderPrimitives(context, page, [shape]);
		return true;
	}

	mappingOnto(box: Range2D): Matrix2D {
		return ClassicCreateContext.mapping(this.ghost?.box ?? box, box);
	}

	override moreArguments(): EngineArguments {
		return this.idArgument();
	}

	override wasSent(box: Range2D): void {
		ClassicShapeCreateContext.made(this.shape);
		const { givenId: id, ghost } = this;
		if (id === undefined || !ghost) {
			this.standInAsCreated(box, [outlineOf(box)], undefined, true);
			return;
		}
		const entry = this.createdIn(box, id);
		const partId = currentPart()?.partId;
		if (!this.takeAsCreated(entry) || !ghost.edit || partId === undefined) return;
		const madeAt = Matrix2D.fromArray(entry.transform)!;
		ClassicShapeCreateContext.madeHere = { id, partId, look: ghost, box, madeAt };
	}

	createdIn(box: Range2D, id: number): VectorEntry {
		const { entry, box: made } = this.ghost!;
		return ClassicCreateContext.entryOnto(entry, made, box, id);
	}

	// --- Writing in the shape that was just made

	/** Has the text show in it before the server has begun to write there. Asked with each text that is typed. */
	static beginTheEditByTyping(text: string): boolean {
		const { madeHere } = ClassicShapeCreateContext;
		if (!madeHere || !text || text === '\n' || text === '\r') return false;
		ClassicShapeCreateContext.madeHere = null;
		const { id, partId, look, madeAt } = madeHere;
		const page = currentPart();
		const entry = objectOf(id);
		const transform = Matrix2D.fromArray(entry?.transform);
		const since = transform && madeAt.invert()?.then(transform);
		const { selectedObjectIDs: selected } = selection;
		const isSelected = selected.length === 1 && selected[0] === id;
		if (!isSelected || page?.partId !== partId || !since || !look.edit) return false;
		if (Math.abs(since.b) > STRAIGHT || Math.abs(since.c) > STRAIGHT || since.a <= 0 || since.d <= 0)
			return false;
		// The server begins with the text that is there.
		if (firstRunOf(entry?.primitives)) return false;

		const { a, d, e, f } = ClassicCreateContext.mapping(look.box, madeHere.box.transform(since));
		const { edit } = look;
		const run = firstRunOf(edit.primitives);
		const x = run?.matrix?.[4] ?? edit.x ?? 0;
		const middle = (edit.y ?? 0) + (edit.height ?? 0) / 2;
		const room = run?.textAreaWidth ?? 0;
		const placed = moved(edit, a * x + e - x, d * middle + f - middle, room * (a - 1), false);
		return beginTheEdit(partId, id, placed);
	}
}

function askForTheKey(): void {
	app.socket.sendMessage(commandValuesRequest.write({ command: STYLE_KEY_COMMAND }));
}
