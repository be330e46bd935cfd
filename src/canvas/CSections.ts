/**
 * The kinds of canvas sections: under which name the container holds them, and where they come in its two
 * orders. Together the orders are the layout plan of the canvas.
 *
 * - `zIndex`: the layer. Lower layers are laid out and painted first; a higher one gets the pointer first.
 * - `processingOrder`: who is placed first within a layer. Later sections grow into the room that is left,
 *   so whatever stands beside the tiles comes before them, and what is bound to them after.
 * - `drawingOrder`: who is painted first within a layer, and so lies below.
 *
 * Kinds with many instances have no name here: each instance makes its own.
 */

export const CSections = {
	// Beside the document, before it is placed
	CommentList: { name: 'comment list', zIndex: 5, processingOrder: 24, drawingOrder: 55 },
	CornerGroup: { name: 'corner group', zIndex: 5, processingOrder: 25, drawingOrder: 120 },
	RowGroup: { name: 'row group', zIndex: 5, processingOrder: 27, drawingOrder: 100 },
	ColumnGroup: { name: 'column group', zIndex: 5, processingOrder: 29, drawingOrder: 110 },
	CornerHeader: { name: 'corner header', zIndex: 5, processingOrder: 30, drawingOrder: 130 },
	RowHeader: { name: 'row header', zIndex: 5, processingOrder: 40, drawingOrder: 140 },
	ColumnHeader: { name: 'column header', zIndex: 5, processingOrder: 50, drawingOrder: 150 },
	RulerSpacer: { name: 'ruler spacer', zIndex: 5, processingOrder: 55, drawingOrder: 49 },
	RightSpacer: { name: 'right spacer', zIndex: 5, processingOrder: 56, drawingOrder: 45 },
	BottomSpacer: { name: 'bottom spacer', zIndex: 5, processingOrder: 57, drawingOrder: 46 },

	// The document. The vector sections share the tiles' order and come after them, being added later.
	Tiles: { name: 'tiles', zIndex: 5, processingOrder: 60, drawingOrder: 50 },
	VectorContent: { name: 'vector content', zIndex: 5, processingOrder: 60, drawingOrder: 50 },
	TavloVectorContent: { name: 'tavlo vector content', zIndex: 5, processingOrder: 60, drawingOrder: 50 },

	// Over the document
	AnimatedGif: { zIndex: 5, processingOrder: 61, drawingOrder: 51 },
	CompareChangesLabel: { name: 'compare changes label', zIndex: 5, processingOrder: 61, drawingOrder: 51 },
	FocusCell: { name: 'focus cell', zIndex: 5, processingOrder: 61, drawingOrder: 91 },
	CellRangeMarker: { name: 'cell range marker', zIndex: 5, processingOrder: 61, drawingOrder: 91 },
	OtherViewCellCursor: { zIndex: 5, processingOrder: 62, drawingOrder: 92 },
	CellCursor: { name: 'OwnCellCursor', zIndex: 5, processingOrder: 63, drawingOrder: 93 },
	Overlays: { name: 'overlay', zIndex: 5, processingOrder: 66, drawingOrder: 71 },
	RenderGeometry: { name: 'render geometry', zIndex: 5, processingOrder: 69, drawingOrder: 70 },
	TavloGrid: { name: 'tavlo grid', zIndex: 5, processingOrder: 70, drawingOrder: 40 },
	MouseControl: { name: 'mouse-control', zIndex: 5, processingOrder: 72, drawingOrder: 51 },
	SelectionRectangle: { name: 'selection-rectangle', zIndex: 5, processingOrder: 73, drawingOrder: 72 },
	TextSelection: { name: 'text selection', zIndex: 5, processingOrder: 74, drawingOrder: 52 },
	ShapeHandlesSection: { name: 'shapeHandlesSection', zIndex: 5, processingOrder: 75, drawingOrder: 125 },
	PreviewEdit: { name: 'previewEdit', zIndex: 5, processingOrder: 76, drawingOrder: 73 },
	OverviewPreviews: { name: 'overviewPreviews', zIndex: 5, processingOrder: 77, drawingOrder: 74 },
	/** Each handle of what the server reports as selected. */
	ShapeHandle: { zIndex: 5, processingOrder: 78, drawingOrder: 126 },
	Splitter: { name: 'splitter', zIndex: 5, processingOrder: 80, drawingOrder: 160 },

	CellFillMarker: { name: 'auto fill marker', zIndex: 6, processingOrder: 64, drawingOrder: 95 },
	CellRangeHandle: { name: 'cell range handle', zIndex: 6, processingOrder: 65, drawingOrder: 94 },

	Comment: { name: 'comment', zIndex: 7, processingOrder: 1, drawingOrder: 1 },

	HTMLObject: { zIndex: 9, processingOrder: 1, drawingOrder: 55 },
	/** For sections at a place in the document that have no kind of their own. */
	DefaultForDocumentObjects: { zIndex: 9, processingOrder: 10, drawingOrder: 10 },

	ContentControl: { name: 'content control', zIndex: 11, processingOrder: 1, drawingOrder: 1 },
	/** Both tooltip anchors have the layer and orders of the left one. */
	TooltipAnchorLeft: { name: 'tooltip anchor left', zIndex: 11, processingOrder: 2, drawingOrder: 2 },
	TooltipAnchorRight: { name: 'tooltip anchor right' },
	HeaderFooterBoundary: { name: 'header footer boundary', zIndex: 11, processingOrder: 3, drawingOrder: 3 },
	InteractionMode: { name: 'interaction mode', zIndex: 11, processingOrder: 5, drawingOrder: 5 },
	TavloValidityDropDown: { name: 'tavlo validity dropdown', zIndex: 11 },
	FormulaErrorHelpButton: { name: 'formula error help button', zIndex: 11 },

	// Window sections: over everything, and the first to get the pointer
	Scroll: { name: 'scroll', zIndex: 13, processingOrder: 1, drawingOrder: 1 },
	ZoomControl: { name: 'zoom control', zIndex: 13, processingOrder: 2, drawingOrder: 2 },

	// Sections that choose their layer and orders themselves
	TableResizeMarker: { name: 'table resize marker' },
	TableSelectMarker: { name: 'table select marker' },
	FormFieldButton: { name: 'form field button' },
	CursorHandler: { name: 'cursor handler' },

	/** What the debug panel lays over the document. */
	Debug: {
		TilePixelGrid: { name: 'tile pixel grid', zIndex: 5, processingOrder: 67, drawingOrder: 60 },
		DebugOverlay: { name: 'debug overlay', zIndex: 5, processingOrder: 68, drawingOrder: 60 },
		Splits: { name: 'splits', zIndex: 5, processingOrder: 71, drawingOrder: 90 },
	},
} as const;
