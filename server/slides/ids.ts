/**
 * The ids that pages know slides by and what is on them, as far as the file has none of them. They are kept for the next
 * server, so that what people were doing there goes on at the same places.
 */

import type { StoredObject } from '../objects/fields';
import { isOwnText } from '../objects/stored';
import type { StoredSlide } from './stored';

export interface SlideIds {
	slide: string;
	/** Of the section that begins with it. */
	section?: string;
	/** Of its own text, and of the two objects on its page of notes. */
	text: number;
	notes: { picture: number; text: number };
	footer?: number;
	/** Of the master page, as long as nobody has changed that. */
	objects?: readonly number[];
}

export interface KeptIds {
	slides: readonly SlideIds[];
	master: SlideIds;
	/** Those behind it are free. */
	latest: number;
}

export function withIds(slides: readonly StoredSlide[], kept?: KeptIds): StoredSlide[] {
	return slides.map((slide, index) => {
		const ids = kept?.slides[index];
		return { ...slide, sectionId: slide.sectionId ?? ids?.section, ids };
	});
}

/** The slide's own text comes first where the file doesn't name it. */
export function objectsWithIds({ objects = [], ids }: StoredSlide): readonly StoredObject[] {
	return !ids || objects.some(isOwnText) ? objects : [{ kind: 'text', id: ids.text }, ...objects];
}
