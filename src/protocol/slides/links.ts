/** Slides that follow the presentation from which they have come. */

import { jsonForm } from '../forms';

/** ← All links of the presentation, after each change. */
export const slideLinks = jsonForm<SlideLinkEntry[]>('slidelinks:');

export interface SlideLinkEntry {
	/** Of the slide, the section, or the presentation within this one. */
	id: string;
	unit: 'slide' | 'section' | 'presentation';
	source: string;
	/** Of the section there; empty for the slides outside all sections. */
	sourceId: string;
	/** Differs from `currentHash` when the source has changed since it was read. */
	sourceHash: string;
	/** Null while nobody knows, and empty when the source has no such thing any more. */
	currentHash: string | null;
	/** When the source was saved that was read. */
	lastModifiedTime: string;
	/** In the source. */
	name: string;
	/** The slides here that a presentation is made of. */
	slides: string[];
}

/** → Reads these anew from what the source has written. */
export const updateSlideLinks = jsonForm<{ source: string; file: string; ids: string[] }>('updateslidelinks');

/** ← Any `status` but "updated" means that all is as it was. */
export const slideLinksUpdated = jsonForm<{
	status: string;
	source?: string;
	file?: string;
	/** Of slides. */
	count?: number;
	/** Links whose slides aren't in the source any more. */
	notUpdated?: string[];
}>('slidelinksupdated:');

/** → The slides stay, and follow nothing; with contents, none of what is in them does either. */
export const breakSlideLink = jsonForm<{ id: string; withContents: boolean }>('breakslidelink');
