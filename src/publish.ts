/**
 * The namespaces on the window, for host pages, extensions and the console. The client's own code imports
 * what it needs and never reads them.
 */

import { InputSequence, InputTicket } from './app/connection/InputSequence';
import { errorMessages } from './app/errorMessages';
import { Params } from './app/Params';
import { kindFor } from './app/tiles/Renderer';
import { RenderManager } from './app/tiles/RenderManager';
import { pxBoundsToTileRange, pxBoundsToTileRanges } from './app/tiles/tileGrid';
import { VectorRenderingConfig } from './app/tiles/VectorRenderingConfig';
import { ContentControlSection } from './canvas/sections/fields/ContentControlSection';
import { HeaderFooterBoundarySection } from './canvas/sections/pages/HeaderFooterBoundarySection';
import { RulerSpacerSection, SpacerSection } from './canvas/sections/pages/spacers';
import { TooltipAnchorSection } from './canvas/sections/pages/TooltipAnchorSection';
import { BackstageView } from './control/backstage/BackstageView';
import { CLOUD_ACCOUNTS_KEY } from './control/backstage/storedLists';
import { Control } from './control/Control';
import { DebugManager } from './control/debug/DebugManager';
import { SelectionSwitch } from './control/header/SelectionSwitch';
import { JSDialogBuilder } from './control/jsdialog/builder/JSDialogBuilder';
import type { BuilderOptions } from './control/jsdialog/builder/widgetTypes';
import { OpenDropdown, UpdateDropdown } from './control/jsdialog/dropdown/dropdowns';
import * as openDropdowns from './control/jsdialog/dropdown/openDropdowns';
import * as focusables from './control/jsdialog/focus/focusables';
import * as inputFocus from './control/jsdialog/focus/inputFocus';
import * as accessibleNames from './control/jsdialog/focus/names';
import { JSDialogHost } from './control/jsdialog/host/JSDialogHost';
import * as localModals from './control/jsdialog/host/localModals';
import { MessageRouter } from './control/jsdialog/host/messageRouter';
import { getDialogModificationCallback } from './control/jsdialog/modifications/dialogModifications';
import { pendingSearch } from './control/jsdialog/modifications/pendingSearch';
import { ShortcutsUtil } from './control/ShortcutsUtil';
import { Tooltip } from './control/tooltips/Tooltip';
import { app } from './core/app';
import { bind, Class, extend, setOptions } from './core/Class';
import { Emitter } from './core/Emitter';
import { Evented, eventOperations } from './core/Evented';
import { Handler } from './core/Handler';
import { RequestTracker } from './core/RequestTracker';
import { stamp } from './core/stamp';
import { Browser } from './dom/Browser';
import { DomEvent } from './dom/DomEvent';
import { DomUtil } from './dom/DomUtil';
import { Draggable } from './dom/Draggable';
import { Fragment, h } from './dom/markup';
import { Bounds } from './geometry/Bounds';
import { Matrix2D } from './geometry/Matrix2D';
import { Point } from './geometry/Point';
import { Point3D } from './geometry/Point3D';
import { Range2D } from './geometry/Range2D';
import { rectanglesToPolygon } from './geometry/rectanglesToPolygon';
import { SimplePoint } from './geometry/SimplePoint';
import { SimpleRectangle } from './geometry/SimpleRectangle';
import { IndexDirection } from './geometry/sheet/SpanList';
import { Transformation } from './geometry/Transformation';
import { Layer } from './layer/Layer';
import { TextInput } from './layer/marker/TextInput';
import { inlineElements } from './layer/tile/notices/inlineElements';
import { keyboardShortcuts } from './map/commands/Shortcuts';
import { DocumentView, type MapOptions } from './map/DocumentView';
import { Keyboard } from './map/handler/Keyboard';
import { VYXKey } from './protocol/keys';

/**
 * Gathers the imported classes and functions into one object literal and copies its top level onto
 * the window. The entries are the very objects that the modules use, not copies, so what a host
 * page changes on `K.Control` or `app` changes for the client too. The nested `Object.assign`
 * calls likewise write their extra members onto the imported classes themselves. `app.QFUtil` must
 * be filled before this runs, as its `Rectangle` and `createRectangle` are read here once.
 */
export function publish(): void {
	// The whole literal is evaluated before anything reaches the window. If one entry throws, for
	// instance because `app.QFUtil` is still undefined, none of these names appear there, though
	// members already put on `app` or `Control` stay. Existing globals of the same names are
	// overwritten where they are writable.
	Object.assign(window, {
		app: Object.assign(app, { Evented: Emitter, DebugManager }),
		errorMessages,
		h,
		Fragment,
		K: {
			version: '0.8-dev',
			Class,
			extend,
			setOptions,
			bind,
			stamp,
			Evented,
			Mixin: { Events: eventOperations },
			Handler,
			Layer,
			TextInput,
			Control: Object.assign(Control, {
				JSDialogBuilder,
				JSDialog: JSDialogHost,
				BackstageView: Object.assign(BackstageView, { CLOUD_PROVIDERS_KEY: CLOUD_ACCOUNTS_KEY }),
				Selection: SelectionSwitch,
			}),
			/** Makers of controls. */
			control: {
				attachTooltipEventListener: Tooltip.attachEventListener,
				// Each call makes a new host; nothing is kept or shared between calls. The arrow
				// lets callers go without `new`, which a class constructor would refuse.
				jsDialog: () => new JSDialogHost(),
				// The options go to the builder as they are, with no defaults filled in here.
				jsDialogBuilder: (options: BuilderOptions) => new JSDialogBuilder(options),
				tooltip: () => new Tooltip(),
			},
			Browser,
			Params,
			DomEvent: Object.assign(DomEvent, { addListener: DomEvent.on }),
			DomUtil,
			Draggable,
			Map: Object.assign(DocumentView, { Keyboard }),
			// Lower-case `map` makes a view, while `Map` beside it is the class itself, for
			// `instanceof` or its static members. Without options the constructor receives
			// undefined.
			map: (id: string, options?: Partial<MapOptions>) => new DocumentView(id, options),
		},
		JSDialog: {
			...focusables,
			...inputFocus,
			...accessibleNames,
			...localModals,
			...openDropdowns,
			OpenDropdown,
			UpdateDropdown,
			MessageRouter,
			ShortcutsUtil,
			getDialogModificationCallback,
			// An accessor, because the term changes after publishing. A plain property would keep
			// the value of that moment: with "a" then and "b" later, readers would still get "a".
			// It survives the copy to the window since `Object.assign` carries over the `JSDialog`
			// object by reference and reads only the top level; spreading `JSDialog` into another
			// object would freeze the term.
			get pendingFindReplaceSearchTerm() {
				return pendingSearch.term;
			},
			// Passes an outside assignment on to `pendingSearch`, where modules that import it see
			// it. With the getter alone, assigning would throw in strict code and be silently
			// ignored elsewhere.
			set pendingFindReplaceSearchTerm(term) {
				pendingSearch.term = term;
			},
		},
		VYXKey,
		KeyboardShortcuts: keyboardShortcuts,
		vexa: {
			Point,
			Bounds,
			Transformation,
			SimplePoint,
			SimpleRectangle,
			IndexDirection,
			Range2D,
			Matrix2D,
			Point3D,
			rectanglesToPolygon,
			inlineElements,
			SpacerSection,
			RulerSpacerSection,
			HeaderFooterBoundarySection,
			TooltipAnchorSection,
			ContentControlSection,
			InputSequence,
			InputTicket,
			RequestTracker,
			RenderManager: Object.assign(RenderManager, { kindFor, pxBoundsToTileRange, pxBoundsToTileRanges }),
			VectorRenderingConfig,
			Rectangle: app.QFUtil.Rectangle,
			createRectangle: app.QFUtil.createRectangle,
		},
	});
}
