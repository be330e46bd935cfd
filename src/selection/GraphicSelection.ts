/**
 * The drawing objects that this view has selected, and what shows that. There are two ways:
 *
 * - Where the server draws the page, its reports are all there is: a rectangle, and what people can take hold of.
 * - Where the page is drawn from its objects, the client selects them itself, by their ids. It shows them at once and
 *   tells the server, whose reports then only confirm that, or tell of a selection made elsewhere.
 */

import { RenderManager } from '../app/tiles/RenderManager';
import { app } from '../core/app';
import { addTopics, joinTopics } from '../core/joinTopics';
import type { Pair } from '../geometry/SimplePoint';
import type { SimpleRectangle } from '../geometry/SimpleRectangle';
import type { CDarkOverlay } from '../layer/overlay/CDarkOverlay';
import type { SelectionInfo } from '../protocol/objects/selection';
import type { RawRectangle } from '../protocol/rectangles';
import type { VectorEntry } from '../protocol/vectors/pages';
import type { ShapeHandlesSection } from './engineHandles/ShapeHandlesSection';
import { inPlace } from './inPlace/inPlace';
import { objectKeys } from './keys/objectKeys';
import type { SelectedObjects } from './noSelection';
import { objectOf } from './objects/page';
import type { ObjectPlace } from './objects/places';
import { reports } from './report/reports';
import { tileHandles } from './report/tileHandles';
import type { DiagramButtonSection } from './section/DiagramButtonSection';
import type { GroupButtonSection } from './section/GroupButtonSection';
import type { MediaPlayerSection } from './section/MediaPlayerSection';
import type { SelectionSection } from './section/SelectionSection';
import { bringingIntoSight } from './selected/bringingIntoSight';
import { commandStates } from './selected/commandStates';
import { deleting } from './selected/deleting';
import { groupButtons } from './selected/groupButtons';
import { mediaPlayer } from './selected/mediaPlayer';
import { resets } from './selected/resets';
import { selecting } from './selected/selecting';
import { selectionSections } from './selected/selectionSections';
import { registerSelection } from './selection';

const topics = joinTopics(
	reports,
	tileHandles,
	selecting,
	selectionSections,
	bringingIntoSight,
	commandStates,
	deleting,
	groupButtons,
	objectKeys,
	inPlace,
	mediaPlayer,
	resets,
);
type Topics = typeof topics;

/** Where a selection with something in it last stood: what is left of it once objects are deleted. */
export interface Stand {
	selected: readonly number[];
	/** Those of them that the page held then. */
	seen: readonly number[];
	/** What was in them, where they are groups. */
	held: readonly number[];
	groupsAbove: readonly number[];
	place: ObjectPlace;
	/** The id of the page. */
	page?: string;
}

export interface GraphicSelection extends Topics {}

export class GraphicSelection implements SelectedObjects {
	static {
		addTopics(GraphicSelection, topics);
	}

	/** In the order in which they were selected. All lie on the page itself, or in the same group. */
	selectedObjectIDs: readonly number[] = [];

	// --- Reports (reports.ts)
	/** Around the selection, in twips as the tiles show them. */
	rectangle?: SimpleRectangle;
	extraInfo?: SelectionInfo;
	/** In hundredths of a degree. */
	selectionAngle = 0;
	/** How far the tiles show it from where it is on paper. */
	tileTwipsOffset: Pair = [0, 0];

	// --- Where the server draws the page (tileHandles.ts)
	handlesSection?: ShapeHandlesSection;
	/** As SVG, until the handles are there to show it. */
	dragPicture?: string;

	// --- An object that is open in its place (inPlace.ts)
	/** Its frame stands for the selection. */
	inPlaceActive = false;
	inPlaceArea?: RawRectangle;
	inPlaceMath = false;
	inPlaceTavlo = false;
	inPlaceObject?: number;
	/** Until the report after the one that it was left. */
	leftInPlace?: number;
	inPlaceTileOffset: Pair = [0, 0];
	darkOverlay?: CDarkOverlay;
	darkOverlayRectangle?: SimpleRectangle;
	/** The last press that the client has answered, in twips. */
	pressedAt?: { x: number; y: number };
	/** What the last press beside the open object has met: null for nothing. */
	pressedOutside?: number | null;

	// --- Selecting (selecting.ts)
	/** As they were last announced to everybody. */
	announcedObjectIDs: readonly number[] = [];
	/** What the server was asked to select and hasn't moved on from, the oldest first. */
	askedFor: (readonly number[])[] = [];
	/** The next report holds, whatever it names. */
	nextReportAsItIs?: readonly number[];
	stoodAt?: Stand;
	/** Draws what is selected, where the page is drawn from its objects. */
	selectionSection?: SelectionSection;

	// --- What stands beside it or over it
	/** Where the server draws the page (tileHandles.ts). */
	diagramButton?: DiagramButtonSection;
	/** By the names of their sections (groupButtons.ts). */
	groupButtons = new Map<string, GroupButtonSection>();
	mediaPlayer?: MediaPlayerSection;

	// --- Keys (objectKeys.ts)
	/** The input by which the server begins to write in an object, until it has answered. */
	textBeginsWith?: number;
	/** The number of the last key that wasn't used here, if it has left, until the server has answered. */
	passedOn?: number;
	keysHeldBack: (KeyboardEvent | string)[] = [];
	/** In whose text this view wrote when the objects last changed. */
	lastEdited?: number;
	/** The server leaves the text of this object with what was sent last. Until it says so, the page has it open. */
	textLeft?: number;
	/** The last input that may have been for that text. */
	lastForTheTextLeft = 0;

	// --- What menus and buttons show (commandStates.ts)
	/** "enabled" or "disabled", as last told. */
	statesGiven = new Map<string, string>();
	onePathToldAs = false;
	closedToldAs = false;
	/** The crop marks show, for the one picture that is selected. */
	cropping = false;

	constructor() {
		registerSelection(this);
	}

	hasActiveSelection(): boolean {
		return RenderManager.drawsFromObjects()
			? this.selectedObjectIDs.length > 0
			: this.rectangle !== undefined;
	}

	/** Nothing while none or several are selected. */
	theOneSelected(): VectorEntry | undefined {
		const [only, ...others] = this.selectedObjectIDs;
		return only === undefined || others.length ? undefined : objectOf(only);
	}

	/** Whether people may change the selected objects, and not only look at them. */
	mayChangeObjects(): boolean {
		return app.map.isEditMode() || this.isBeingSigned();
	}

	isBeingSigned(): boolean {
		return this.extraInfo?.isSignature === true;
	}

	isOnASheet(): boolean {
		return app.map._docLayer.isTavlo();
	}
}
