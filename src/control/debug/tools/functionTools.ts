/*
 * Builds the entries that change how the document behaves: cell cursor, message delay, limits on
 * sending, tile cache and random input. Numeric entries go through withNumber, whose callback gets
 * a number while the tool is on and undefined when it goes off. Two of them, for changes in flight
 * and for combined typing, feed one shared set of limits, from which the typed text wait is
 * rebuilt at each change.
 */
import { setDefaultCacheSize, setLimitedCacheSize } from '../../../app/tiles/memory';
import { CSections } from '../../../canvas/CSections';
import type { CellCursorSection } from '../../../canvas/sections/cells/CellCursorSection';
import { app } from '../../../core/app';
import { randomizeSettings } from '../automatedUser/randomizeSettings';
import { Typer } from '../automatedUser/Typer';
import type { DebugManager } from '../DebugManager';
import type { DebugAction, DebugTool } from '../panel/tool';
import { type Situation, when } from './situation';
import { type TypedTextLimits, TypedTextWait } from './TypedTextWait';
import { withNumber } from './withNumber';

/**
 * These strings are label, dependency and lookup key at once, so they must be the same in all
 * three places.
 */
const CELL_CURSOR = 'Local cell cursor';
const CELL_SLIDE = 'Cell cursor slide';
/** In texts nothing else counts changes. */
const USUALLY_IN_FLIGHT = 32;

export function functionTools(
	debug: DebugManager,
	{ isSheet, isFromTiles }: Situation,
): (DebugTool | DebugAction)[] {
	const { objects } = app.definitions;
	let typer: Typer | undefined;
	const limits: TypedTextLimits = {};
	// Merges one limit into the shared set and leaves the other alone. With a wait of 100 and 5 in
	// flight, switching off the count leaves { wait: 100, mostInFlight: undefined }, which still
	// needs a TypedTextWait. Once both are undefined, none is made.
	const limitTypedText = (change: TypedTextLimits) => {
		Object.assign(limits, change);
		// Ending the old one sends the text it holds and removes its listeners. Otherwise two of
		// them would react to the same keys and answers.
		debug.typedTextWait?.end();
		const isLimited = Object.values(limits).some((limit) => limit !== undefined);
		debug.typedTextWait = isLimited ? new TypedTextWait(limits) : undefined;
	};
	return [
		...when<DebugTool>(
			isSheet,
			{
				name: CELL_CURSOR,
				startsOn: debug.localCellCursorOn,
				keepOnClose: true,
				onAdd() {
					debug.localCellCursorOn = true;
					// The slide depends on this tool, so it is enabled before it is switched on.
					debug.panel?.setDependentToolsEnabled(CELL_CURSOR, true);
					debug.panel?.switchToolOn(CELL_SLIDE);
				},
				onRemove() {
					debug.panel?.setDependentToolsEnabled(CELL_CURSOR, false);
					debug.localCellCursorOn = false;
				},
			},
			{ startsOn: true, dependsOn: CELL_CURSOR, ...cellCursorSlide() },
		),
		...when<DebugAction>(hasSecondViews(), {
			name: 'Open one more view in a window',
			onClick: () => window.postMobileMessage?.('OPENSECONDARYVIEW'),
		}),
		{
			name: 'Typer',
			onAdd() {
				typer = new Typer();
			},
			onRemove: () => typer?.stop(),
		},
		{
			startsOn: debug.messageDelayOn,
			...withNumber('Delay messages', 2 * debug.messageDelayMs, 'ms round trip', (roundTrip) => {
				// People enter the round trip, while the socket gets the delay for one direction:
				// 300 becomes 150. Doubling it again for the first value shows 300.
				debug.messageDelayOn = roundTrip !== undefined;
				if (roundTrip === undefined) {
					app.socket.disableMessageDelay();
					return;
				}
				debug.messageDelayMs = roundTrip / 2;
				app.socket.enableMessageDelay(debug.messageDelayMs);
			}),
		},
		...when<DebugTool>(
			!isSheet,
			withNumber(
				'Changes in flight',
				objects?.changeOutbox.usualMostInFlight ?? USUALLY_IN_FLIGHT,
				'at a time',
				(count) => {
					// The count limits both the outbox of object changes, where null stands for no
					// number, and typed text. The minimum of 1 matters for the latter: with 0, the
					// check for fewer in flight than allowed could never succeed.
					objects?.changeOutbox.setMostInFlight(count ?? null);
					limitTypedText({ mostInFlight: count });
				},
				1,
			),
		),
		...when<DebugTool>(
			!isSheet,
			withNumber('Combine typed text', 100, 'ms wait', (wait) => limitTypedText({ wait })),
		),
		...when<DebugTool>(isFromTiles, {
			name: 'Test refetching tiles',
			onAdd: setLimitedCacheSize,
			onRemove: setDefaultCacheSize,
		}),
		{
			name: 'Randomize user settings',
			startsOn: window.vexaParams.get('randomUser') !== '',
			onAdd: randomizeSettings,
		},
	];
}

/** Spreadsheets alone have the class, and load it with their layer. */
function cellCursorSlide() {
	// This runs in other documents too, because the arguments of `when` are evaluated before its
	// condition counts. The class is taken from the living section, as the import gives only its
	// type. Without a section the first value is 0 and changes do nothing.
	const section = app.sectionContainer.getSectionWithName<CellCursorSection>(CSections.CellCursor.name);
	const CellCursor = section?.constructor as typeof CellCursorSection | undefined;
	// Switching off passes undefined, which becomes 0 here and not the initial slide time.
	return withNumber(CELL_SLIDE, CellCursor?.initialSlideTime ?? 0, 'ms', (time = 0) => {
		if (CellCursor) CellCursor.slideTime = time;
	});
}

/** In the desktop apps a document can be open in several windows. Those have no more of their own. */
export function hasSecondViews(): boolean {
	// A missing parameter is null and so counts as not being a second view.
	const isDesktopApp = window.ThisIsTheQtApp || window.ThisIsTheMacOSApp || window.ThisIsTheWindowsApp;
	return Boolean(isDesktopApp && !window.druvRemotePage && window.vexaParams.get('secondaryview') !== 'true');
}
