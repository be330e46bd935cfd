/**
 * New text boxes. A drag says how wide one is; one that was only clicked gets as wide as its text. People write in it at
 * once, before the server has it.
 */

import { iconAddresses } from '../../app/icons/iconAddresses';
import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { Point } from '../../geometry/Point';
import { Range2D } from '../../geometry/Range2D';
import { ObjectKind } from '../../protocol/vectors/pages';
import { Interaction } from '../Interaction';
import { objectIdAt } from '../objects/hits';
import { currentPart, objectOf } from '../objects/page';
import { selection } from '../selection';
import { ClassicCreateContext, type EngineArguments } from './ClassicCreateContext';
import { ClassicShapeCreateContext } from './ClassicShapeCreateContext';
import type { ShapeLook } from './ShapeLook';
import { beginTheEdit, moved } from './textEdits';

export class ClassicTextCreateContext extends ClassicCreateContext {
	static {
		ClassicShapeCreateContext.onTextLook = (look) => ClassicTextCreateContext.takeTheLook(look);
	}

	/** CSS pixels: of the box that a click sends. */
	static readonly room = 6;
	static told: ShapeLook | null = null;
	/** Pictures and embedded objects: a click there isn't meant for a text of theirs. */
	static readonly holdNoText: readonly number[] = [ObjectKind.picture, ObjectKind.chart];

	grows = false;

	static makes(command: string): boolean {
		return command === ClassicCreateContext.text;
	}

	static takeTheLook(look: ShapeLook | null): void {
		ClassicTextCreateContext.told = look;
	}

	static look(): ShapeLook | undefined {
		const look =
			ClassicTextCreateContext.told ?? ClassicShapeCreateContext.knownLook(ClassicCreateContext.text);
		// Its text is measured in its own font.
		if (look?.edit) RenderManager.useResourcesOf('textlook', [{ ...look.entry, id: 0 }, look.edit]);
		return look;
	}

	static lookAhead(): void {
		ClassicTextCreateContext.look();
	}

	override started(): void {
		super.started();
		ClassicTextCreateContext.look();
	}

	override pointer(): string {
		return `url(${iconAddresses.getURL('images/cursors/draw_text.svg')}) 8 8, text`;
	}

	override largeEnough({ width }: Range2D, least: number): boolean {
		return width >= least;
	}

	override clicked(at: Point, pressedAt: Point): boolean {
		const pressed = objectIdAt(pressedAt.x, pressedAt.y);
		const kind = pressed === undefined ? undefined : objectOf(pressed)?.objectKind;
		if (pressed !== undefined && !ClassicTextCreateContext.holdNoText.includes(kind ?? 0)) {
			Interaction.leaveMode();
			// In one that is selected a click is for the text.
			selection.selectObjects([pressed]);
			selection.updateSelectionSection();
			selection.textBegins(2);
			for (const type of ['buttondown', 'buttonup'] as const)
				app.map._docLayer._postMouseEvent(type, pressedAt.x, pressedAt.y, 1, 1, 0);
			return true;
		}
		this.growFrom(at);
		return true;
	}

	override makeAround(middle: Point): void {
		const { width, height } = ClassicTextCreateContext.look()?.grows?.box ?? this.ownSize();
		this.growFrom({ x: middle.x - width / 2, y: middle.y - height / 2 });
	}

	private growFrom({ x, y }: { x: number; y: number }): void {
		const room = ClassicCreateContext.twips(ClassicTextCreateContext.room);
		this.grows = true;
		this.send(new Range2D(x, y, x + room, y + room));
	}

	/** At least one line high. */
	placed(box: Range2D): Range2D {
		const { height = 0 } = ClassicTextCreateContext.look()?.box ?? {};
		if (this.grows || box.height >= height) return box;
		return new Range2D(box.minX, box.minY, box.maxX, box.minY + height);
	}

	override command(): string {
		return app.map.getDocType() === 'spreadsheet' ? '.vyx:DrawText' : super.command();
	}

	override placeArguments(box: Range2D): EngineArguments {
		return super.placeArguments(this.placed(box));
	}

	override moreArguments(): EngineArguments {
		return { Grow: { type: 'boolean', value: this.grows }, ...this.idArgument() };
	}

	override wasSent(box: Range2D): void {
		const whole = ClassicTextCreateContext.look();
		const look = this.grows ? whole?.grows : whole;
		const partId = currentPart()?.partId;
		const { givenId: id } = this;
		if (id === undefined || !look?.edit || partId === undefined) {
			// The next keys are for its text all the same, and not for what was selected before.
			selection.textBegins(1);
			return;
		}
		const { box: made, edit } = look;
		const place = this.grows
			? new Range2D(box.minX, box.minY, box.minX + made.width, box.minY + made.height)
			: this.placed(box);
		if (!this.takeAsCreated(ClassicCreateContext.entryOnto(look.entry, made, place, id))) return;
		const widen = place.width - made.width;
		beginTheEdit(partId, id, moved(edit, place.minX - made.minX, place.minY - made.minY, widen));
	}
}
