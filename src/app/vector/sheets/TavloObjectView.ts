/** The drawing objects of a sheet as a page of objects, as slides have them: in twips of the tiles. */

import type { SheetGeometry } from '../../../geometry/sheet/SheetGeometry';
import type { VectorEntry } from '../../../protocol/vectors/pages';
import type { SheetObject } from '../../../protocol/vectors/sheets';
import type { SheetVectorData } from '../../../vector/sheets/blocks';
import {
	fitAxis,
	isSamePlacing,
	type ObjectPlacing,
	tavloPlacedObject,
	tavloTwipsMap,
} from '../../../vector/sheets/objectPlacing';
import type { VectorPartData } from '../VectorPartData';

interface Placed {
	content: SheetObject;
	/** From the object's own coordinates, which begin at its cell. */
	placing: ObjectPlacing;
	/** From print twips of the sheet. */
	ofSheet: ObjectPlacing;
	entry: VectorEntry;
}

export class TavloObjectView {
	readonly data: VectorPartData;
	private placed = new Map<number, Placed>();

	constructor(partId: string) {
		const size = { slideWidth: 0, slideHeight: 0 };
		this.data = { partId, mode: 0, epoch: 0, version: 0, ...size, objects: new Map(), order: [] };
	}

	/** An object whose content and place are the same stays the very same one, with all that was laid over it. */
	update(sheet: SheetVectorData, geometry: SheetGeometry, rightToLeft = false): void {
		const [columns, rows] = [geometry.getColumnsGeometry(), geometry.getRowsGeometry()];
		const [across, down] = [tavloTwipsMap(columns), tavloTwipsMap(rows)];
		// There the server counts leftwards from the first column.
		const toX = rightToLeft ? (x: number) => across(-x) : across;
		const placed = new Map<number, Placed>();
		for (const id of sheet.drawOrder) {
			const content = sheet.objects.get(id);
			const column = content && columns.getElementData(content.anchorColumn, 'printtwips');
			const row = content && rows.getElementData(content.anchorRow, 'printtwips');
			if (!column || !row) continue;
			const anchorX = rightToLeft ? -(column.startpos + column.size) : column.startpos;
			const x = fitAxis(toX, anchorX, content.x, content.width, rightToLeft ? -1 : 1);
			const y = fitAxis(down, row.startpos, content.y, content.height);
			const placing = { scaleX: x.scale, scaleY: y.scale, moveX: x.move, moveY: y.move };
			const before = this.placed.get(id);
			if (before?.content === content && isSamePlacing(before.placing, placing)) {
				placed.set(id, { ...before, entry: this.data.objects.get(id) ?? before.entry });
				continue;
			}
			const ofSheet = {
				...placing,
				moveX: x.move - x.scale * anchorX,
				moveY: y.move - y.scale * row.startpos,
			};
			placed.set(id, { content, placing, ofSheet, entry: { ...tavloPlacedObject(content, placing), id } });
		}
		this.placed = placed;
		Object.assign(this.data, {
			objects: new Map(Array.from(placed, ([id, { entry }]) => [id, entry])),
			order: [...placed.keys()],
			version: sheet.version,
			slideWidth: columns.getSize('tiletwips'),
			slideHeight: rows.getSize('tiletwips'),
		});
	}

	placingOf(id: number): ObjectPlacing | undefined {
		return this.placed.get(id)?.ofSheet;
	}

	/** The placing that the object would have with the corner of its box there. */
	placingAt(
		id: number,
		{ x, y }: { x: number; y: number },
		geometry: SheetGeometry,
		rightToLeft = false,
	): ObjectPlacing | undefined {
		const content = this.placed.get(id)?.content;
		if (!content) return undefined;
		const { width = 0, height = 0 } = content;
		const [columns, rows] = [geometry.getColumnsGeometry(), geometry.getRowsGeometry()];
		const across = tavloTwipsMap(columns);
		const [left, top] = [columns.getPrintTwipsPosFromTile(x), rows.getPrintTwipsPosFromTile(y)];
		const horizontal = rightToLeft
			? fitAxis((place) => across(-place), 0, -left - width, width, -1)
			: fitAxis(across, 0, left, width);
		const vertical = fitAxis(tavloTwipsMap(rows), 0, top, height);
		return {
			scaleX: horizontal.scale,
			scaleY: vertical.scale,
			moveX: horizontal.move,
			moveY: vertical.move,
		};
	}
}
