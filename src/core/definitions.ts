/**
 * Classes that a lower room constructs or asks although they live in a higher one. `src/main.ts`
 * registers them; `app.definitions.X` is the only way up.
 */

import type { Socket } from '../app/connection/Socket';
import type { ShapeLockCalloutSection } from '../canvas/sections/locks/ShapeLockCalloutSection';
import type { ShapeLockLabelSection } from '../canvas/sections/locks/ShapeLockLabelSection';
import type { Comment } from '../control/comments/Comment';
import type { DebugManager } from '../control/debug/DebugManager';
import type { VectorFormControlLayer } from '../control/formControls/VectorFormControlLayer';
import type { OpenDropdown, UpdateDropdown } from '../control/jsdialog/dropdown/dropdowns';
import type { DocumentRepair } from '../control/repair/DocumentRepair';
import type { PartsPreview } from '../control/slides/PartsPreview';
import type { TextInput } from '../layer/marker/TextInput';
import type { CanvasTileLayer, DocumentLayerOptions } from '../layer/tile/CanvasTileLayer';
import type { Dispatcher } from '../map/commands/Dispatcher';
import type { DocumentView } from '../map/DocumentView';
import type { CommandState } from '../protocol/commands';
import type { DocumentType } from '../protocol/session';
import type { SelectedObjects } from '../selection/noSelection';
import type { ObjectClasses } from '../selection/ObjectClasses';
import type { checkAgainstTheEngine } from '../vector/previews/connectorCheck';

export type DocumentLayerClass = new (options: DocumentLayerOptions) => CanvasTileLayer;

export interface Definitions {
	/** The server connection, made by the document view. */
	Socket: typeof Socket;
	/** The debug panel, made by the document view. */
	DebugManager: typeof DebugManager;
	/** The named-action dispatcher, made by the document view on each "docloaded". */
	dispatcher: typeof Dispatcher;
	/**
	 * The document layers by type, made by the server connection; a type without one can't be opened. An arrow
	 * function loads the module that has the type's layer.
	 */
	documentLayers: {
		[Type in DocumentType]?: DocumentLayerClass | (() => Promise<{ DocumentLayer: DocumentLayerClass }>);
	};
	/** Loads the text input that screen readers can read; without it there is only the plain one. */
	a11yTextInput?: () => Promise<{ A11yTextInput: typeof TextInput }>;
	/** The notices of the desktop apps, called by the page's start there. */
	crashReportPrompt?: { check(map: DocumentView): void };
	dropFileOverlay?: { show(): void; hide(): void };
	/** Loads the assistant; without it nothing on the page offers one. */
	aiAssistant?: () => Promise<unknown>;
	/** Adds the widgets that the page doesn't begin with; called with the first window that has one. */
	dialogWidgets: () => Promise<unknown>;
	/** Loads the galleries of table styles; called with each state of the engine that is for them. */
	tableStyles: () => Promise<{ onCommandState(state: CommandState): void }>;
	/** Loads what cites sources; called for who has a library of them. */
	citations: () => Promise<{ startCitations(map: DocumentView, apiKey: string): void }>;
	/** Loads what extensions the server offers; called once the document is seen. */
	extensions?: () => Promise<{ startExtensions(map: DocumentView): Promise<void> }>;
	/** Loads the buttons, fields and lists of forms; called with the first page that has some. */
	formControls?: () => Promise<{ VectorFormControlLayer: typeof VectorFormControlLayer }>;
	/** Loads the window that takes the document back to an earlier step. */
	documentRepair: () => Promise<{ DocumentRepair: typeof DocumentRepair }>;
	/** Menus on the canvas: of the headers of sheets, and of the handles of objects. */
	OpenDropdown: typeof OpenDropdown;
	UpdateDropdown: typeof UpdateDropdown;
	/** The list of slides or pages, which comes with their document layer and is made by it. */
	partsPreview?: typeof PartsPreview;
	/** Loads the comments beside the document. */
	comments?: () => Promise<unknown>;
	/** From then on: the keyboard asks which one is being written. */
	Comment?: typeof Comment;
	/** On slides and drawings: the labels at texts in which others write, and what shows at one's own that others want. */
	shapeLockLabelSection?: typeof ShapeLockLabelSection;
	shapeLockCalloutSection?: typeof ShapeLockCalloutSection;
	/** For the debug panel, once a page is drawn from its objects: logs how the connectors on it run. */
	checkConnectors?: typeof checkAgainstTheEngine;
	/** The selected drawing objects, asked by the document layer and the input. */
	graphicSelection: SelectedObjects;
	/** Once there are drawing objects: all that selects and changes them. */
	objects?: ObjectClasses;
	/** Loads these; called with the first gallery of what can be drawn. */
	loadObjects: () => Promise<unknown>;
}
