/** Selected drawing objects: loaded with the first slide or drawing, and elsewhere with the first report of one. */

import type { ActionRow } from '../app/actionTable';
import { on } from '../app/connection/messageTable';
import { addWaitingInput } from '../app/connection/sendInput';
import { keyTakers } from '../app/keyTable';
import { RenderManager } from '../app/tiles/RenderManager';
import { readModifier } from '../canvas/sections/pointer/mousePlaces';
import { pressTakers } from '../canvas/sections/pointer/presses';
import { app } from '../core/app';
import { publishIn } from '../core/publishIn';
import { deleteObjectsRefused } from '../protocol/objects/changes';
import { graphicSelection, shapeDragPreview, shapeSelectionContent } from '../protocol/objects/selection';
import { tableSelected } from '../protocol/objects/tables';
import { ObjectKind } from '../protocol/vectors/pages';
import { ClassicTableContext } from './contexts/ClassicTableContext';
import {
	commandsByKind,
	commandsForOneOrMore,
	commandsForThreeOrMore,
	statesGivenHere,
} from './contexts/commandStates';
import { ClassicCreateContext } from './creating/ClassicCreateContext';
import { ClassicMotionPathCreateContext } from './creating/ClassicMotionPathCreateContext';
import { ClassicShapeCreateContext } from './creating/ClassicShapeCreateContext';
import { creationModes } from './creating/modes';
import { ReservedObjectIds } from './creating/ReservedObjectIds';
import { GraphicSelection } from './GraphicSelection';
import { pathActions } from './handles/paths/actions';
import { Interaction } from './Interaction';
import { changeOutbox, followTheReleases } from './keys/ChangeOutbox';
import { FrameSelect } from './marking/FrameSelect';
import { LassoSelect, mayMarkFrom } from './marking/LassoSelect';
import { markingPresses } from './marking/presses';
import { groupsAbove, placeOf } from './objects/places';
import { RenderGeometrySection } from './objects/RenderGeometrySection';
import { selectedTable } from './tables/selectedTable';
import { followTheTable } from './tables/TableMarkers';

/** Behind these, only the server knows where the objects stand or which are selected. */
const SURPRISING = new Set(
	['Undo', 'Redo', 'Paste', 'SelectAll', 'InsertPage', 'DuplicatePage', 'DeletePage'].map(
		(name) => `.vyx:${name}`,
	),
);

/**
 * Made with the module, as the message handlers below use it; `startObjects` gives out this same
 * one under both of its names.
 */
const selection = new GraphicSelection();

export const messages = [
	on(graphicSelection, (layer, report) => {
		// The selection takes the report first, so that the animations are told when it is already
		// up to date.
		selection.takeReport(report);
		if (layer.isSlidra() || layer.isSketo()) layer._animatedGifManager?.onGraphicSelectionMessage();
	}),
	on(shapeSelectionContent, (_layer, svg) => selection.onShapeSelectionContent(svg)),
	on(shapeDragPreview, (_layer, preview) => selection.handlesSection?.onShapeDragPreview(preview)),
	on(deleteObjectsRefused, (_layer, { objectIds }) => RenderManager.deleteRefused(objectIds)),
	on(tableSelected, (_layer, table) => selectedTable.take(table)),
];

/**
 * `selectionSection` may be lacking, and then the action does nothing.
 */
export const actions: ActionRow[] = [
	['showtiepoints', () => selection.selectionSection?.switchTheTiePoints()],
	...pathActions,
];

/**
 * Ties the selection to keys, presses, commands and answers. It is meant to run once: a second
 * call would add another `keyup` listener, since its function is made anew.
 */
export function startObjects(): void {
	ClassicCreateContext.offer(creationModes);
	app.definitions.graphicSelection = selection;
	app.definitions.objects = {
		selection,
		Interaction,
		ClassicTableContext,
		ClassicCreateContext,
		ClassicShapeCreateContext,
		changeOutbox,
		matchSections,
	};
	// `Object.assign` writes on the classes themselves and gives them back, so `Interaction`,
	// `RenderGeometrySection` and `LassoSelect` carry these members for whoever imports them, too.
	publishIn('vexa', {
		GraphicSelection: selection,
		Interaction: Object.assign(Interaction, {
			commandsForOneOrMore,
			commandsForThreeOrMore,
			commandsByKind,
			statesGivenHere,
			placeOf,
			groupsAbove,
			modifiersOf: readModifier,
		}),
		RenderGeometrySection: Object.assign(RenderGeometrySection, { formControlKind: ObjectKind.control }),
		ClassicCreateContext,
		ChangeOutbox: changeOutbox,
		FrameSelect,
		LassoSelect: Object.assign(LassoSelect, { mayBeginAt: mayMarkFrom }),
	});
	// Just the signal is kept and nothing here can abort it, so what listens with it does so as
	// long as the page lives.
	const { signal } = new AbortController();
	keyTakers.add('objects', {
		// Other key events give false here and never reach `handleKeyboard`; releases come by the
		// `keyup` listener below.
		beforeShortcuts: (event) => event.type === 'keydown' && selection.handleKeyboard(event),
	});
	pressTakers.add('marking', markingPresses);
	Interaction.followTheKeys(signal);
	followTheReleases(signal);
	// A command that is given behind them must not overtake them.
	addWaitingInput(() => selection.sendTheKeysHeldBack());
	selection.followTheObjects();
	selection.followTheDeletes();
	app.map.on('commandresult', (result) => ClassicCreateContext.takeResult(result));
	// Capturing at the window sees the release before any element can stop the event on its way.
	window.addEventListener('keyup', (event) => selection.noteTheRelease(event), { capture: true, signal });
	app.map.on('commandsent', ({ commandName }) => {
		// Names are compared with their prefix, as in '.vyx:Undo'. Where the page isn't drawn from
		// objects, the outbox isn't told.
		const isSurprising = SURPRISING.has(commandName) && RenderManager.drawsFromObjects();
		// Called for every command of the set, so for Paste or SelectAll as well as for Undo.
		if (isSurprising && app.map.isEditMode()) changeOutbox.undoSent();
	});
	app.map.on('inputanswered', ({ inputSequence }) => {
		// The outbox and the interaction hear of every answer; the two marks below are dropped
		// only once their own number is reached.
		changeOutbox.answered(inputSequence);
		Interaction.inputAnswered(inputSequence);
		// With 12 noted, an answer to 11 leaves it, and one to 12 or later clears it. Infinity
		// stands in for a missing number, so nothing is cleared then, and `??` lets 0 count as a
		// number. Until it is cleared, `selectionPresses` may refuse to carry the objects.
		if (inputSequence >= (selection.textBeginsWith ?? Infinity)) selection.textBeginsWith = undefined;
		if (inputSequence >= (selection.passedOn ?? Infinity)) selection.passedOn = undefined;
	});
	selection.followTheFormula();
	followTheTable();
	app.events.on('updatepermission', () => selection.onUpdatePermission());
	app.map.on('viewreplaced', () => {
		// It has the same objects selected, and gets again what it hasn't taken in.
		if (app.socket._isPlaceKept) return;
		// Results of what the old view has sent don't come any more.
		ClassicCreateContext.sentIds = [];
		// Comes after the ids are emptied, and only for a view that didn't keep its place.
		selection.selectAgain();
	});
	// An empty value starts nothing.
	app.map.stateChangeHandler.follow(
		'.vyx:DrawMotionPath',
		({ value }) => value && ClassicMotionPathCreateContext.startFor(value),
		signal,
	);
	// The first match; later ones can be asked for through `app.definitions.objects`.
	matchSections();
}

/**
 * Brings the section in line with how the page is drawn now. It can be called again at any time: a
 * section is added only if there is none, and removed only if there is one.
 */
function matchSections(): void {
	const section = RenderGeometrySection.ofPage();
	const isWanted = RenderManager.drawsFromObjects();
	// Without a container nothing is added, and a later call can make up for it.
	if (isWanted && !section) app.sectionContainer?.addSection(new RenderGeometrySection());
	if (!isWanted && section) app.sectionContainer.removeSection(section.name);
	// The first new object finds its id.
	if (RenderManager.drawsSlidesFromVectors() && app.map.isEditMode()) ReservedObjectIds.keepEnough();
}
