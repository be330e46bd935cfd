/** The drawing objects that a person has selected on the slide they are at, and what everybody is told of them. */

import { Matrix2D } from '../../src/geometry/Matrix2D';
import { Range2D } from '../../src/geometry/Range2D';
import { a11ySelectionChanged } from '../../src/protocol/accessibility';
import { graphicSelection, type SelectionInfo } from '../../src/protocol/objects/selection';
import { EMPTY, type RawRectangle } from '../../src/protocol/rectangles';
import type { VectorEntry } from '../../src/protocol/vectors/pages';
import { isHit } from '../../src/vector/hits/VectorHitTest';
import { Translator } from '../translation/Translator';
import type { MediaFields } from './fields';
import { placeHandles, reportHandles } from './handles';
import { REACH } from './hits';
import type { ObjectPage } from './ObjectPage';
import type { ObjectsView } from './ObjectsView';
import type { ObjectText } from './ObjectText';
import type { PageObject } from './PageObject';
import { placeOf, squareOf } from './places';

/** Of one that is selected alone, as the client's ribbon knows it. All others count as drawn. */
const contexts = new Map<string, string>([
	['line', 'DrawLine'],
	['connector', 'DrawLine'],
	['picture', 'Graphic'],
	['chart', 'Chart'],
	['table', 'Table'],
	['scene', '3DObject'],
	['solid', '3DObject'],
]);

/** Objects without a name are called by their kind. */
export const nameOf = ({ id, fields: { name, kind } }: PageObject, language = 'en'): string =>
	name || `${Translator.say(language, kind[0].toUpperCase() + kind.slice(1))} ${id}`;

/** What the next server has to know of it. */
export interface StoredSelection {
	ids: readonly number[];
	isLeft: boolean;
	isCropping: boolean;
}

export class ObjectSelection {
	private chosen: readonly PageObject[] = [];
	/** Where they stand: on any other page nothing is selected. */
	private chosenOn?: ObjectPage;
	/** What was in each group when they were selected. */
	private members?: ObjectPage['members'];

	/** The chart that is open in its place, and the id of the bar that is selected there. */
	openChart?: PageObject;
	private part?: number;

	/** Where a press or Escape has left the last object, and nobody has written since. */
	private leftOn?: ObjectPage;
	/** The picture whose edges the handles cut off; clients that draw the page themselves have a mode of their own. */
	private cropped?: PageObject;

	constructor(private readonly view: ObjectsView) {}

	/** Those that are still there, in the order in which they were selected. */
	get objects(): readonly PageObject[] {
		return this.chosenOn === this.page ? [...new Set(this.chosen.flatMap((each) => this.leftOf(each)))] : [];
	}

	/** Of a group that is no more, as after Undo, what was in it may still be there. */
	private leftOf(object: PageObject): readonly PageObject[] {
		if (!object.isGone) return [object];
		return (this.members?.get(object.id) ?? []).flatMap((member) => this.leftOf(member));
	}

	get ids(): number[] {
		return this.objects.map(({ id }) => id);
	}

	get isEmpty(): boolean {
		return this.objects.length === 0;
	}

	/** What selected objects stand on. Pages of notes and the master page have none to select. */
	get page(): ObjectPage | undefined {
		return this.view.objectPage;
	}

	/** What is typed now is meant neither for the object that was left, nor for the text of the slide. */
	get isLeft(): boolean {
		return this.isEmpty && this.page !== undefined && this.leftOn === this.page;
	}

	/** Nothing while a chart is open in its place: its bars have their ids only as long as it is. */
	get stored(): StoredSelection | undefined {
		const { ids, isLeft, isCropping, openChart } = this;
		return openChart ? undefined : { ids, isLeft, isCropping };
	}

	returnTo({ ids, isLeft, isCropping }: StoredSelection): void {
		if (ids.length) this.select(ids);
		if (this.ids.length !== ids.length) throw new Error('The objects have changed');
		if (isLeft) this.leftOn = this.page;
		if (isCropping) this.switchCropping();
	}

	/** Exactly these objects of the page; ids that aren't there are passed over. Whoever was writing has stopped. */
	select(ids: readonly number[]): void {
		const parts = this.partsOfOpenChart;
		if (ids.length && ids.every((id) => parts.some((part) => part.id === id))) {
			this.part = ids[0];
			return;
		}
		this.leaveChart();
		const hadSome = !this.isEmpty;
		this.chosenOn = this.page;
		this.chosen = this.page?.find(ids) ?? [];
		this.members = this.page?.members;
		if (this.chosen.length) this.leftOn = undefined;
		else if (hadSome) this.leftOn = this.page;
		if (!this.isCropping) this.cropped = undefined;
		this.view.selectedCells = undefined;
		this.view.history.close();
		this.view.leaveText();
	}

	get isCropping(): boolean {
		const [only, ...others] = this.objects;
		return only !== undefined && only === this.cropped && !others.length;
	}

	switchCropping(): void {
		this.cropped = this.isCropping ? undefined : this.objects[0];
	}

	/** Opens it in its place: its bars can be selected then. */
	open(chart: PageObject): void {
		this.select([chart.id]);
		this.openChart = chart;
		this.page?.setOpen(chart, true);
	}

	private get partsOfOpenChart(): readonly VectorEntry[] {
		return this.openChart?.entries.slice(1) ?? [];
	}

	/** The bar at a place, or none. */
	selectPartAt(x: number, y: number): void {
		const reach = REACH * this.view.twipsPerPixel;
		const place = { x, y, toleranceX: reach, toleranceY: reach };
		const isAt = (part: VectorEntry) => {
			const { x: left = 0, y: top = 0, width = 0, height = 0, primitives } = part;
			return isHit(primitives, place, new Range2D(left, top, left + width, top + height));
		};
		this.part = this.partsOfOpenChart.findLast(isAt)?.id;
	}

	/** Somebody may have deleted it, or the view has gone to another slide. */
	leaveGoneChart(): void {
		if (this.openChart && !this.objects.includes(this.openChart)) this.leaveChart();
	}

	leaveChart(): void {
		const { openChart: chart, chosenOn: page, view } = this;
		this.openChart = undefined;
		this.part = undefined;
		const others = [...view.document.views.values()].map(({ objectSelection }) => objectSelection);
		if (chart && !others.some(({ openChart }) => openChart === chart)) page?.setOpen(chart, false);
	}

	/** Who stands in a group selects what is in it. False on a slide that has only its own text: that is selected. */
	selectAll(): boolean {
		const { page, objects } = this;
		const parent = objects[0]?.fields.parent;
		const isEmpty = page?.ownText?.text?.paragraphs.every(({ text }) => !text);
		const around = (page?.objects ?? []).filter(
			(object) => object.fields.parent === parent && !(isEmpty && object === page?.ownText),
		);
		const hasOthers = around.some((object) => object !== page?.ownText);
		if (hasOthers) this.select(around.map(({ id }) => id));
		return hasOthers;
	}

	/** Whoever writes in an object has selected just that. The slide's own text is there to be written in as it is. */
	followText({ isOfSlide, object }: ObjectText): void {
		const { ids, page } = this;
		this.leftOn = undefined;
		if (ids.length === 1 && ids[0] === object.id) return;
		this.chosenOn = page;
		this.chosen = isOfSlide ? [] : [object.table ?? object];
	}

	/** Also where nothing has changed. */
	reportAgain(): void {
		this.view.told.objects = undefined;
	}

	/** What they cover without their lines and shadows. */
	get rectangle(): RawRectangle | undefined {
		const box = this.page?.boxOf(this.objects);
		if (!box) return undefined;
		const { minX, minY, width, height } = box;
		return [minX, minY, width, height].map(Math.round) as RawRectangle;
	}

	/** By what is selected the client chooses the tabs of its ribbon. */
	get context(): string | undefined {
		const [object, ...others] = this.objects;
		if (!object) return undefined;
		return others.length ? 'MultiObject' : (contexts.get(object.fields.kind) ?? 'Draw');
	}

	tell(): void {
		const { view, page, objects } = this;
		// What has gone doesn't come back selected, except for a group in whose place its members are.
		this.chosen = objects.length ? this.chosen.filter((each) => this.leftOf(each).length) : objects;
		const { told, client, isWriting } = view;
		const report = this.describe();
		// Whoever writes hears of each letter by the caret.
		const versions = isWriting ? [] : page?.withMembers(objects).map(({ version }) => version);
		const state = objects.length ? `${report} ${Math.max(0, ...(versions ?? []))}` : EMPTY;
		const isOpen = this.openChart !== undefined;
		if (told.isInPlace && !isOpen) client.send(graphicSelection.write({ state: 'left' }));
		else if (state === told.objects) return;
		told.isInPlace = isOpen;
		told.objects = state;
		client.send(report);
		if (view.isReadOut) this.tellReader();
	}

	private describe(): string {
		const { objects, rectangle, openChart, part } = this;
		if (!rectangle) return graphicSelection.write({ state: 'none' });
		if (openChart) {
			const bar = openChart.entries.find((entry) => entry.id === part);
			const info = { id: bar?.id ?? openChart.id, uniqueIds: [bar?.id ?? openChart.id] };
			if (!bar) return graphicSelection.write({ state: 'inPlace', rectangle, info });
			const { x = 0, y = 0, width = 0, height = 0 } = bar;
			const place = [x, y, width, height].map(Math.round) as RawRectangle;
			return graphicSelection.write({ state: 'selected', rectangle: place, info });
		}
		const [{ id, fields }, ...others] = objects;
		const { turn } = placeOf(squareOf(objects[0])) ?? {};
		const isTurned = turn && !others.length;
		const info: SelectionInfo = {
			id,
			uniqueIds: this.ids,
			...(!others.length && fields.isDiagram && { isDiagram: true }),
			...(!others.length && fields.media && this.describeMedia(fields.media)),
			// Who draws the page itself knows where to take hold of objects.
			...(this.view.told.pages || this.view.told.sheets ? {} : this.describeForTiles()),
		};
		const angle = isTurned ? Math.round((-turn.rotation() * 18000) / Math.PI) : 0;
		return graphicSelection.write({ state: 'selected', rectangle, angle, info });
	}

	private describeMedia({ file, mimeType, srt }: MediaFields): Partial<SelectionInfo> {
		const { media } = this.view.document;
		return { mimeType, url: media?.urlOf(file), srt: srt && media?.urlOf(srt) };
	}

	private describeForTiles(): Partial<SelectionInfo> {
		const { page, objects, view } = this;
		if (!page) return {};
		const selected = new Set(page.withMembers(objects));
		// Drags line up with the others. Those go out in hundredths of a millimetre, with their place in the order. Who writes
		// drags nothing, and isn't to hear of each change that others make.
		const others = page.objects.flatMap((object, order) => {
			if (view.isWriting || selected.has(object) || object.fields.parent !== undefined) return [];
			// Groups have to look for what is in them.
			const matrix = Matrix2D.fromArray(object.drawing.entry.transform);
			const box = matrix ? new Range2D(0, 0, 1, 1).transform(matrix) : page.boxOf([object]);
			if (!box) return [];
			const { minX, minY, width, height } = box;
			return [[...[minX, minY, width, height].map((twips) => Math.round((twips * 2540) / 1440)), order]];
		});
		return {
			handles: reportHandles(placeHandles(page, objects, view.twipsPerPixel)),
			ObjectRectangles: others,
			OrdNum: page.objects.indexOf(objects[0]),
			// Connectors find their way by themselves.
			...(objects.every(({ fields }) => fields.kind === 'connector') && { isRotatable: false }),
			...(this.isCropping && { isCropMode: true }),
		};
	}

	private tellReader(): void {
		const { told, client } = this.view;
		const names = new Map(this.objects.map((object) => [object.id, nameOf(object, this.view.language)]));
		const before = told.objectNames ?? new Map<number, string>();
		told.objectNames = names;
		const tell = (action: string, name: string) =>
			client.send(a11ySelectionChanged.write({ cell: 0, action, name }));
		for (const [id, name] of before) if (!names.has(id)) tell(names.size ? 'remove' : 'delete', name);
		for (const [id, name] of names) if (!before.has(id)) tell(names.size > 1 ? 'add' : 'create', name);
	}
}
