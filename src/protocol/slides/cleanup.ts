/**
 * What makes a presentation large, and what shouldn't travel with it. One engine command asks for a list and has its findings
 * mended; its results tell how far that is.
 */

/** → With a `CleanupRequest` as JSON in its argument `DataJson`; ← each result has a `CleanupEvent`. */
export const CLEANUP = '.vyx:PresentationCleanup';

export const cleanupCategories = [
	'image',
	'croppedImage',
	'hiddenSlide',
	'unusedMaster',
	'notes',
	'embeddedObject',
] as const;
export type CleanupCategory = (typeof cleanupCategories)[number];

export interface CleanupOptions {
	/** Dots per inch. 0 leaves pictures alone. */
	resolution: number;
	/** Of JPEG files, from 1 to 100. */
	quality: number;
	/** Also finds what others shouldn't see. */
	forPublication: boolean;
}

export interface CleanupRequest {
	request: number;
	action: 'list' | 'scan' | 'stop' | 'fix' | 'fixAll' | 'goTo' | 'release';
	options?: CleanupOptions;
	/** The number of the list, and the id of a finding in it. */
	run?: number;
	row?: number;
}

export interface CleanupRow {
	id: number;
	category: CleanupCategory;
	/** Counted from 0. -1 is a master slide. */
	slide: number;
	/** Which picture of the slide it is, if there are several; else 0. */
	imageNumber: number;
	name?: string;
	canFix?: boolean;
	canGoTo?: boolean;
	/** 0 as long as nobody knows. */
	currentBytes: number;
	saving: number;
	dpi?: number;
	/** Cropped away. */
	hiddenPercent?: number;
}

export interface CleanupRowPatch {
	id: number;
	imageNumber?: number;
	saving?: number;
}

/** What isn't said stays as it was. In bytes. */
export interface CleanupTotal {
	estimated?: number;
	saved?: number;
	fixable?: number;
	documentBytes?: number;
}

export type CleanupEvent =
	| { event: 'reply'; request: number; ok: boolean; reason?: string }
	| {
			event: 'list';
			run: number;
			reason?: string;
			options?: CleanupOptions;
			scanned?: CleanupCategory[];
			measured?: { done: number; total: number };
			total?: CleanupTotal;
			rows?: CleanupRow[];
			status?: string;
	  }
	| { event: 'progress'; run: number; phase: string; done: number; total: number }
	| { event: 'measured'; run: number; rows?: CleanupRowPatch[]; dropped?: number[]; total?: CleanupTotal }
	| { event: 'finished'; run: number; rows?: CleanupRowPatch[]; total?: CleanupTotal }
	| {
			event: 'fixed';
			run: number;
			request?: number;
			cancelled?: boolean;
			/** More has changed than the rows: a new list follows. */
			rescan?: boolean;
			removed?: number[];
			rows?: CleanupRowPatch[];
			total?: CleanupTotal;
	  };
