/** Which entries are built at all: the host, the platform and the permission rule some out. */

import { Params } from '../../app/Params';
import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import type { HostPage } from '../../map/host/HostPage';
import { canRun } from './choices';
import type { MenuEntry } from './definitions/MenuEntry';
import type { Menubar } from './Menubar';

/** By ids: whether the entry is left out. */
const rules: Record<string, (menubar: Menubar, wopi: HostPage) => unknown> = {
	// A truthy result leaves the entry out, so conditions that allow something stand here negated.
	fontworkgalleryfloater: ({ _isFileODF }) => !_isFileODF,
	// The command's state is asked last, only on the desktop and only if the document isn't a
	// master document already.
	createmasterdocument: () =>
		!window.mode.isOVDesktop() || QFUtil.isMasterDocument() || isDisabled('.vyx:NewGlobalDoc'),

	'last-mod': isReadOnly,
	save: (menubar, { HideSaveOption }) => isReadOnly(menubar) || HideSaveOption,
	runmacro: (menubar) => isReadOnly(menubar) || !window.enableMacrosExecution,
	pagesetup: isReadOnly,
	watermark: isReadOnly,
	switchcontroldesignmode: ({ _map }) => !_map!.offersFormControlDesignMode(),
	properties: isReadOnly,
	formattingmarks: isReadOnly,
	insertcomment: mayNotComment,
	// Stays for those who may comment but aren't editing at the moment.
	savecomments: (menubar) => mayNotComment(menubar) || isEditing(menubar),
	// Who edits can replace, too.
	find: isEditing,
	insert: mayNotComment,

	'rev-history': () => !Params.revHistoryEnabled,
	closedocument: () => !Params.closeButtonEnabled,
	signature: () => !window.documentSigningEnabled,
	// Needs a rule of its own, since the family "saveas-" below doesn't match an id without the
	// hyphen.
	saveas: (_menubar, { UserCanNotWriteRelative }) => UserCanNotWriteRelative,
	'saveas-odm': () => !QFUtil.isMasterDocument(),
	// Both are needed: the host must support renaming, and this user must be allowed to do it.
	renamedocument: (_menubar, wopi) => !wopi._supportsRename() || !wopi.UserCanRename,
	shareas: (_menubar, { EnableShare }) => !EnableShare,
	print: (_menubar, { HidePrintOption }) => HidePrintOption,
	aichat: ({ _map }) => !QFUtil.isAIAssistantOn(_map!),
	'settings-dialog': () => !QFUtil.canOpenSettings(),
	// This entry and the next three depend on an object of the map, which must be there before the
	// menus are built.
	latestupdates: ({ _map }) => !_map!.welcome,
	feedback: ({ _map }) => !_map!.feedback,
	serveraudit: ({ _map }) => !_map!.serverAuditDialog,
	about: ({ _map }) => !_map!.aboutDialog,
	repair: (_menubar, { HideRepairOption }) => HideRepairOption,
	changesmenu: (_menubar, { HideChangeTrackingControls }) => HideChangeTrackingControls,

	insertgraphic: (_menubar, { DisableInsertLocalImage }) => DisableInsertLocalImage,
	insertmultimedia: (_menubar, { DisableInsertLocalImage }) => DisableInsertLocalImage,
	insertgraphicremote: (_menubar, { EnableInsertRemoteImage }) => !EnableInsertRemoteImage,
	remotemultimedia: (_menubar, { EnableInsertRemoteFile }) => !EnableInsertRemoteFile,

	toggledarktheme: () => window.ThisIsTheAndroidApp,
	// Offered only with the dark theme on, so a change of theme shows here after the next build.
	invertbackground: () => !window.prefs.getBoolean('darkTheme'),
};

/** For ids that begin like this: whether the entry is left out. */
const families: [start: string, (wopi: HostPage) => unknown][] = [
	['saveas-', ({ UserCanNotWriteRelative }) => UserCanNotWriteRelative],
	['exportas', ({ UserCanNotWriteRelative }) => UserCanNotWriteRelative],
	['fullscreen-presentation', ({ HideExportOption }) => HideExportOption],
];

export const visibility = {
	// Stops at the first reason to leave the entry out. The platform flags are compared with
	// false, so an entry that doesn't set them passes. For "saveas-odm" two tables count: the
	// family "saveas-" drops it when the user can't write beside the document, and its own rule
	// drops it when this is no master document.
	_checkItemVisibility(this: Menubar, entry: MenuEntry): boolean {
		const { id, type, vyx } = entry;
		const { wopi } = this._map!;
		if (entry.mobileapp === false && window.ThisIsAnApp) return false;
		if (entry.iosapp === false && window.ThisIsTheiOSApp) return false;
		// Reads the state at the time of the build; entries without this flag are built anyway and
		// merely disabled when their submenu opens.
		if (entry.hideWhenDisabled && vyx && isDisabled(vyx)) return false;
		if (this._isHidden(entry)) return false;
		// A menu that readers don't get goes with everything in it, whatever its entries would
		// allow by themselves.
		if (type === 'menu' && isReadOnly(this) && !this._isMenuForReaders(id)) return false;
		// The checks below go by id, so lines and plain commands without one are done here.
		if (!id) return true;
		// Buttons of the host have ids of its own choosing, so they are exempt from the question
		// whether the page can run them.
		if (type === 'action' && !entry.postmessage && !canRun(id)) return false;
		if (!app.isExportEntryVisible(id)) return false;
		if (families.some(([start, isLeftOut]) => id.startsWith(start) && isLeftOut(wopi))) return false;
		// Asks for own keys only: an id such as "constructor" would otherwise find a function
		// inherited from Object.prototype and call it as a rule.
		return !Object.hasOwn(rules, id) || !rules[id](this, wopi);
	},

	/** What the host has hidden before there were menus, it has told the UI manager. */
	_isHidden(this: Menubar, { id = '', vyxid, vyx }: MenuEntry): boolean {
		const { hiddenMenuItems, hiddenCommands } = this._map!.uiManager;
		// A vyxid takes the place of the command, which is compared whole, with its arguments.
		const command = vyxid ?? vyx ?? '';
		return [this._hiddenItems, hiddenMenuItems, hiddenCommands].some(
			(set) => set.has(id) || set.has(command),
		);
	},

	_isMenuForReaders(this: Menubar, id = ''): boolean {
		const { allowedReadonlyMenus, allowedRedlineManagementMenus } = this.options;
		return (
			allowedReadonlyMenus.has(id) || (this._mayManageChanges() && allowedRedlineManagementMenus.has(id))
		);
	},

	/** Whoever only reads may still decide about changes. */
	_mayManageChanges(this: Menubar): boolean {
		return app.isRedlineManagementAllowed() && !this._map!.wopi.HideChangeTrackingControls;
	},
};

/**
 * Has to remain a function declaration, as do the next two: the rules take them as values while
 * the module loads, when a const down here would not be initialised yet.
 */
function isReadOnly({ _map }: Menubar): boolean {
	return _map!.isReadOnlyMode();
}

function isEditing({ _map }: Menubar): boolean {
	return _map!.isEditMode();
}

function mayNotComment(menubar: Menubar): boolean {
	// Where the document isn't read-only, the comment permission doesn't matter.
	return isReadOnly(menubar) && !app.isCommentEditingAllowed();
}

function isDisabled(command: string): boolean {
	return !app.map.stateChangeHandler.statusOf(command).isEnabled;
}
