/**
 * Stand beside the selected table: one above each column and one before each row, which a press selects. Between them the
 * borders can be dragged.
 */

import { vectorChanges } from '../../app/vector/VectorChangeListeners';
import { HTMLObjectSection } from '../../canvas/sections/HTMLObjectSection';
import { ShapeLockLabelSection } from '../../canvas/sections/locks/ShapeLockLabelSection';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { SimplePoint } from '../../geometry/SimplePoint';
import { ClassicTableContext } from '../contexts/ClassicTableContext';
import { Interaction } from '../Interaction';
import { selection } from '../selection';
import { borderMarker, GAP, THICKNESS } from './borderMarker';
import { selectedTable } from './selectedTable';
import './TableMarkers.css';

/**
 * Makes the one set of markers and has three sources refresh it: reports on the table, vector
 * changes and the end of a zoom. `selectedTable.onChange` holds a single handler, so assigning it
 * here replaces whatever stood there.
 */
export function followTheTable(): void {
	const markers = new TableMarkers();
	const follow = () => markers.follow();
	selectedTable.onChange = follow;
	vectorChanges.add(follow);
	app.map.on('zoomend', follow);
}

class TableMarkers {
	private sections: HTMLObjectSection[] = [];
	/**
	 * The layout and scale that the current sections were built from, as JSON; empty while there
	 * are no markers.
	 */
	private shown = '';

	/** The table, its place on the screen or what is selected in it may be others. */
	follow(): void {
		const data = app.map.isEditMode() ? ClassicTableContext.data() : undefined;
		const layout = data && ClassicTableContext.layout(data);
		// The scale belongs in the comparison because marker lengths are worked out in CSS pixels:
		// after a zoom the same table needs new ones.
		const shown = layout ? JSON.stringify([layout.columns, layout.rows, app.twipsToPixels]) : '';
		if (shown === this.shown) return;
		this.shown = shown;
		// Names consist only of the kind and index, so the old sections have to go before new ones
		// take the same names.
		for (const { name } of this.sections) app.sectionContainer.removeSection(name);
		this.sections = layout
			? [true, false].flatMap((areColumns) => {
					const [start] = layout.borders(!areColumns);
					const borders = layout.borders(areColumns);
					const end = layout.borders(!areColumns).at(-1)!;
					// Borders 1000, 3000, 5000 give marker 0 from 1000 to 3000 and marker 1 from
					// 3000 to 5000. The table's first border gets nothing to drag.
					return [
						...borders.slice(1).map((to, at) => marker(areColumns, at, borders[at], to, start)),
						...borders.slice(1).map((_, at) => borderMarker(areColumns, at, borders, [start, end])),
					];
				})
			: [];
		for (const section of this.sections) app.sectionContainer.addSection(section);
		const [objectId] = selection.selectedObjectIDs;
		ShapeLockLabelSection.stayClearOf(layout && { objectId, height: THICKNESS + GAP });
	}
}

function marker(areColumns: boolean, at: number, from: number, to: number, start: number): HTMLObjectSection {
	// Places are in twips and sizes in CSS pixels. With a `dpiScale` of 2 and 7.5 twips to a
	// pixel, 16 CSS pixels become 240 twips.
	const away = (THICKNESS + GAP) * app.dpiScale * app.pixelsToTwips;
	const length = ((to - from) * app.twipsToPixels) / app.dpiScale;
	const place = areColumns ? new SimplePoint(from, start - away) : new SimplePoint(start - away, from);
	const kind = areColumns ? 'column' : 'row';
	const section = new HTMLObjectSection(
		`table marker ${kind} ${at}`,
		areColumns ? length : THICKNESS,
		areColumns ? THICKNESS : length,
		place,
		`table-select-marker table-select-marker--${kind}`,
	);
	const element = section.getHTMLObject();
	element.title = areColumns ? _('Select column') : _('Select row');
	element.addEventListener('mousedown', (event) => {
		// The keyboard stays in the document.
		event.preventDefault();
		event.stopPropagation();
		if (event.button !== 0) return;
		// Asked at the press, since the context may have changed after the marker was built.
		const context = Interaction.context();
		if (context instanceof ClassicTableContext) context.selectLine(areColumns, at, event.shiftKey);
		app.map.focus();
	});
	return section;
}
