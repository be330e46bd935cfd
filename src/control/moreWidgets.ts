/** All other widgets, loaded with the first window that has one of them. */

import { isDnDActive } from '../dom/rowDrag';
import { getBorderStyleVYXCommand } from '../protocol/borders';
import * as shortcuts from '../protocol/shortcuts';
import { getCurrentColor, sendColorCommand } from './color/colorCommands';
import { colorPicker, colorWidgets } from './color/colorPicker';
import { csvGrid } from './editable/csvGrid/csvGrid';
import { drawingArea, drawingAreaWidgets } from './editable/drawingArea/drawingArea';
import * as ContentEditable from './editable/offsets';
import { editEngine, focusEditEngineHoldingFocus } from './editable/richText/RichTextField';
import { spellSentence } from './editable/sentence/SpellSentence';
import { emojiPicker, emojiWidgets } from './emoji/EmojiPickerWidget';
import { galleryWidgets, iconView, UpdateIconViewIndexes } from './gallery/IconView';
import { notebookbarGalleryWidgets, notebookbarIconViewList } from './gallery/notebookbarGallery';
import {
	customWidgets,
	registerCustomWidgetHandler,
	resolveWindowId,
} from './jsdialog/builder/customWidgets';
import * as entryPictures from './jsdialog/builder/entryPictures';
import { addWidgets } from './jsdialog/builder/widgetTable';
import { IsDialogButton, IsDropdownButton, IsToggleButton } from './jsdialog/buttons/buttonKinds';
import { Checkbox, checkWidgets, chip } from './jsdialog/buttons/checkbox';
import { calendar } from './jsdialog/fields/calendar';
import { combobox } from './jsdialog/fields/combobox';
import { followCommandState } from './jsdialog/fields/followCommandState';
import * as numbers from './jsdialog/fields/numbers';
import * as spinFields from './jsdialog/fields/spinField';
import { fieldWidgets } from './jsdialog/fields/widgets';
import { KeyboardGridNavigation } from './jsdialog/focus/gridNavigation';
import { KeyboardListNavigation } from './jsdialog/focus/listNavigation';
import { KeyboardRadioGroupNavigation } from './jsdialog/focus/radioGroupNavigation';
import * as spatialNavigation from './jsdialog/focus/spatialNavigation';
import { KeyboardTabNavigation } from './jsdialog/focus/tabNavigation';
import { frame, frameWidgets } from './jsdialog/layout/frames';
import { buildOverlaySidebarPanel, panelWidgets } from './jsdialog/layout/panels';
import { MakeScrollable, MakeStatusPriority, RefreshScrollables } from './jsdialog/layout/scrollableBars';
import { scrollingWidgets } from './jsdialog/layout/scrolledWindow';
import { tabControl, tabWidgets } from './jsdialog/layout/tabControl';
import { addDialogModifications } from './jsdialog/modifications/dialogModifications';
import { modifyFindReplaceDialog } from './jsdialog/modifications/findReplaceDialog';
import { modifyTocDialog } from './jsdialog/modifications/tocDialog';
import { TreeViewHasSearchField } from './jsdialog/tree/description';
import { treeView, treeWidgets } from './jsdialog/tree/treeView';
import { mobileBorderSelector, setBorderStyle } from './menus/entries/borderSelector';
import { LineWidthCustom, LineWidthField } from './menus/entries/lineWidth';
import * as pageMargins from './menus/entries/pageMargins';
import { isCurrentTavloPageSize } from './menus/entries/pageSizeEntry';
import { menuEntryWidgets } from './menus/entries/widgets';
import { getStatusbarItemConfigLabel, htmlContent, htmlContentWidgets } from './menus/htmlContent';
import { MenuDefinitions } from './menus/MenuDefinitions';
import { Styles } from './menus/Styles';
import { OverflowGroup } from './notebookbar/overflowGroup';
import { overflowWidgets } from './notebookbar/overflowManager';
import { ribbonWidgets } from './notebookbar/ribbonWidgets';
import { toolWidgets } from './toolButtons/toolWidgets';

// These calls run when the module is first imported, and that import is what makes the widgets
// known. A table that is imported above but not passed to `addWidgets` leaves its widgets
// unregistered, and the compiler accepts that. `firstWidgets` isn't among them: it comes from
// `jsdialog/widgets`, and whoever needs both has to register it too, as the test of the ribbon
// does.
addWidgets(checkWidgets, toolWidgets);
addWidgets(colorWidgets, emojiWidgets);
addWidgets(customWidgets);
addWidgets(drawingAreaWidgets);
addWidgets(fieldWidgets);
addWidgets(galleryWidgets, notebookbarGalleryWidgets);
addWidgets(frameWidgets, panelWidgets, scrollingWidgets, tabWidgets);
addWidgets(treeWidgets);
addWidgets(menuEntryWidgets, htmlContentWidgets);
addWidgets(overflowWidgets, ribbonWidgets);
// Each pair ties the name of a dialog to the function that changes it. The names are plain
// strings, so a misspelt one still compiles.
addDialogModifications([
	['FindReplaceDialog', modifyFindReplaceDialog],
	['TocDialog', modifyTocDialog],
]);
// These two are registered by name, one at a time, through the same function that
// `window.JSDialog` offers below. An extension can thus add a handler of its own in the same way.
// Both handlers are also published there as functions.
registerCustomWidgetHandler('editengine', editEngine);
registerCustomWidgetHandler('spellsentence', spellSentence);

/**
 * Merges into the global `Window` type, which works because the imports make this file a module.
 * It yields no code: the object itself has to be there before the assignments below run.
 */
declare global {
	// Typed as a bare `object`, so TypeScript code can't read a member of it without a cast.
	// Inside the client, import the functions instead.
	interface Window {
		/** What `src/publish.ts` offers to extensions and the console; these come later. */
		JSDialog: object;
	}
}

// Both become globals under their own names, as do the exports of `shortcuts` after them. Renaming
// one in its file changes the global name with it.
Object.assign(window, { getBorderStyleVYXCommand, setBorderStyle });
// Menus and tooltips show them.
Object.assign(window, shortcuts);
// Adds to the object that is already there. `Object.assign` throws when its target is undefined,
// so `window.K` must exist before this module loads.
Object.assign(window.K, { Styles });

// Fills the existing object in place, so whoever already holds a reference to it sees the
// additions. The spread modules publish each of their exports under its own name:
// `FindNextElementInContainer` of `spatialNavigation` becomes
// `window.JSDialog.FindNextElementInContainer`. A new export in such a module is therefore public
// at once, and where two names are equal the later one wins without a word. `ContentEditable`
// isn't spread, and its functions stay under that one name. Values are copied now, so an exported
// variable that changes later keeps its old value here.
Object.assign(window.JSDialog, {
	...entryPictures,
	calendar,
	combobox,
	...numbers,
	...pageMargins,
	...spinFields,
	followCommandState,
	isDnDActive,
	Checkbox,
	registerCustomWidgetHandler,
	resolveWindowId,
	spellSentence,
	chip,
	colorPicker,
	emojiPicker,
	ContentEditable,
	drawingArea,
	csvGrid,
	editEngine,
	focusEditEngineHoldingFocus,
	getCurrentColor,
	sendColorCommand,
	IsDialogButton,
	IsDropdownButton,
	IsToggleButton,
	MenuDefinitions,
	getStatusbarItemConfigLabel,
	htmlContent,
	isCurrentTavloPageSize,
	mobileBorderSelector,
	LineWidthCustom,
	LineWidthField,
	frame,
	iconView,
	UpdateIconViewIndexes,
	notebookbarIconViewList,
	buildOverlaySidebarPanel,
	MakeScrollable,
	MakeStatusPriority,
	RefreshScrollables,
	tabControl,
	KeyboardGridNavigation,
	KeyboardListNavigation,
	KeyboardRadioGroupNavigation,
	KeyboardTabNavigation,
	...spatialNavigation,
	treeView,
	TreeViewHasSearchField,
	OverflowGroup,
});
