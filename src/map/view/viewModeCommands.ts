/** The engine's commands that run in a view that doesn't edit. Menus offer the same ones there. */

/** Commands that change nothing in the document. */
export const readingCommands: ReadonlySet<string> = new Set([
	'.vyx:SelectAll',
	'.vyx:SelectColumn',
	'.vyx:SelectRow',
	'.vyx:GoToCell',
	'.vyx:Copy',
	'.vyx:OpenHyperlink',
	'.vyx:ExecuteSearch',
	'.vyx:JumpToPrevTable',
	'.vyx:JumpToNextTable',
	'.vyx:WordCountDialog',
	// What the view shows, and beside it
	'.vyx:NormalMultiPaneGUI',
	'.vyx:NotesMode',
	'.vyx:ShowTrackedChanges',
	'.vyx:ShowResolvedAnnotations',
	'.vyx:GridVisible',
	'.vyx:ControlCodes',
	'.vyx:Navigator',
	'.vyx:QuickFind',
	'.vyx:SidebarShow',
	'.vyx:SidebarHide',
	// The document as a file
	'.vyx:ExportToPDF',
	'.vyx:ExportDirectToPDF',
	'.vyx:ExportToEPUB',
	// Files, windows and tabs of the desktop apps
	'.vyx:Open',
	'.vyx:CloseWin',
	'.vyx:PreviousDocumentTab',
	'.vyx:NextDocumentTab',
	'.vyx:RecentlyUsedDocumentTab',
]);

/** For who may only decide about the changes of others. */
export const changeCommands: ReadonlySet<string> = new Set([
	'.vyx:AcceptTrackedChanges',
	'.vyx:AcceptTrackedChange',
	'.vyx:AcceptTrackedChangeToNext',
	'.vyx:AcceptAllTrackedChanges',
	'.vyx:RejectTrackedChange',
	'.vyx:RejectTrackedChangeToNext',
	'.vyx:RejectAllTrackedChanges',
	'.vyx:ReinstateTrackedChange',
	'.vyx:PreviousTrackedChange',
	'.vyx:NextTrackedChange',
]);
