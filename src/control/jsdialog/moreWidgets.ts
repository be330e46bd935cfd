/** All other widgets, loaded with the first window that has one of them. */

import { isDnDActive } from '../../dom/rowDrag';
import { getBorderStyleVYXCommand } from '../../protocol/borders';
import * as shortcuts from '../../protocol/shortcuts';
import { getCurrentColor, sendColorCommand } from '../color/colorCommands';
import { colorPicker, colorWidgets } from '../color/colorPicker';
import { csvGrid } from '../editable/csvGrid/csvGrid';
import { drawingArea, drawingAreaWidgets } from '../editable/drawingArea/drawingArea';
import * as ContentEditable from '../editable/offsets';
import { editEngine, focusEditEngineHoldingFocus } from '../editable/richText/RichTextField';
import { spellSentence } from '../editable/sentence/SpellSentence';
import { emojiPicker, emojiWidgets } from '../emoji/EmojiPickerWidget';
import { galleryWidgets, iconView, UpdateIconViewIndexes } from '../gallery/IconView';
import { notebookbarGalleryWidgets, notebookbarIconViewList } from '../gallery/notebookbarGallery';
import { mobileBorderSelector, setBorderStyle } from '../menus/entries/borderSelector';
import { LineWidthCustom, LineWidthField } from '../menus/entries/lineWidth';
import * as pageMargins from '../menus/entries/pageMargins';
import { isCurrentTavloPageSize } from '../menus/entries/pageSizeEntry';
import { menuEntryWidgets } from '../menus/entries/widgets';
import { getStatusbarItemConfigLabel, htmlContent, htmlContentWidgets } from '../menus/htmlContent';
import { MenuDefinitions } from '../menus/MenuDefinitions';
import { OverflowGroup } from '../notebookbar/overflowGroup';
import { overflowWidgets } from '../notebookbar/overflowManager';
import { ribbonWidgets } from '../notebookbar/ribbonWidgets';
import { Styles } from '../toolbars/Styles';
import { customWidgets, registerCustomWidgetHandler, resolveWindowId } from './builder/customWidgets';
import * as entryPictures from './builder/entryPictures';
import { addWidgets } from './builder/widgetTable';
import { IsDialogButton, IsDropdownButton, IsToggleButton } from './buttons/buttonKinds';
import { Checkbox, checkWidgets, chip } from './buttons/checkbox';
import { toolWidgets } from './buttons/toolWidgets';
import { calendar } from './fields/calendar';
import { combobox } from './fields/combobox';
import { followCommandState } from './fields/followCommandState';
import * as numbers from './fields/numbers';
import * as spinFields from './fields/spinField';
import { fieldWidgets } from './fields/widgets';
import { KeyboardGridNavigation } from './focus/gridNavigation';
import { KeyboardListNavigation } from './focus/listNavigation';
import { KeyboardRadioGroupNavigation } from './focus/radioGroupNavigation';
import * as spatialNavigation from './focus/spatialNavigation';
import { KeyboardTabNavigation } from './focus/tabNavigation';
import { frame, frameWidgets } from './layout/frames';
import { buildOverlaySidebarPanel, panelWidgets } from './layout/panels';
import { MakeScrollable, MakeStatusPriority, RefreshScrollables } from './layout/scrollableBars';
import { scrollingWidgets } from './layout/scrolledWindow';
import { tabControl, tabWidgets } from './layout/tabControl';
import { addDialogModifications } from './modifications/dialogModifications';
import { modifyFindReplaceDialog } from './modifications/findReplaceDialog';
import { modifyTocDialog } from './modifications/tocDialog';
import { TreeViewHasSearchField } from './tree/description';
import { treeView, treeWidgets } from './tree/treeView';

// The calls from here on are the work of this module. They run once, when it is first imported,
// and after its imports have been evaluated, so the tables exist by then. The table of a further
// widget belongs in one of these calls.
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
// The host finds these functions by the exact name of the dialog: `TocDialog` gives
// `modifyTocDialog`, while `tocdialog` gives nothing. Before this module has loaded, neither name
// gives anything. There is one function for each name, so a second row for the same dialog would
// replace the first, and further changes to a dialog have to go into its function.
addDialogModifications([
	['FindReplaceDialog', modifyFindReplaceDialog],
	['TocDialog', modifyTocDialog],
]);
// Both names are plain strings that the compiler can't compare with the ones in use elsewhere, so
// a changed spelling shows only at run time. The function that registers them is also published
// below, which lets extensions add handlers in the same way.
registerCustomWidgetHandler('editengine', editEngine);
registerCustomWidgetHandler('spellsentence', spellSentence);

/**
 * A declaration for the compiler, which creates nothing. As the type is just `object`, code that
 * reads a member through `window.JSDialog` needs a cast; modules of the program can import the
 * member instead.
 */
declare global {
	interface Window {
		/** What `src/publish.ts` offers to extensions and the console; these come later. */
		JSDialog: object;
	}
}

// These become globals, which can be called by their bare names. The same goes for every export of
// `shortcuts` in the next call: an export added there becomes a property of the window too, and
// would take the place of a writable one with the same name.
Object.assign(window, { getBorderStyleVYXCommand, setBorderStyle });
// Menus and tooltips show them.
Object.assign(window, shortcuts);
// `window.K` has to exist by now, since `Object.assign` throws when its target is undefined. The
// same holds for `window.JSDialog` below.
Object.assign(window.K, { Styles });

// Adds to the object that is already there instead of replacing it, so references taken earlier
// see the new members too. Values are copied as they are at this moment. Where two sources share a
// name the later one wins: an entry written out here overrides one from a module spread above it,
// but `spatialNavigation` would override the entries before it.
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
