/** What the import pane knows of a presentation from which slides can come. */

import type { SlideSection } from '../../protocol/parts';
import type { RemoteLinkEntry, SourceState } from '../../protocol/slides/sources';

export interface SourceSlide {
	index: number;
	name: string;
	guid: string;
}

/** As large as it is to be shown, in pixels of the screen. */
export interface SourceThumbnail {
	picture: ImageBitmap | HTMLCanvasElement;
}

export interface SlideImportSource {
	/** Its persistent link. */
	readonly key: string;
	readonly persistentLink: string;
	/** Names its elements on the page. */
	readonly id: number;
	name: string;
	access: string;
	state: SourceState;
	error: string;
	lastModifiedTime: string;
	expanded: boolean;
	/** It was asked what is in it. */
	asked: boolean;
	/** The server was asked to open it, and hasn't said yet what has come of that. */
	opening: boolean;
	/** The file has changed since. The old slides show until the new ones are there. */
	outdated: boolean;
	/** Of its slides, in twips; 0 until it has said so. */
	docWidth: number;
	docHeight: number;
	/** The ids of its slides. */
	slideParts: string[];
	slides: SourceSlide[];
	sections: SlideSection[];
	/** By the index of the slide. */
	readonly thumbnails: Map<number, SourceThumbnail>;
	/** By name. */
	readonly collapsedSections: Set<string>;
}

export function newSource(id: number, persistentLink: string, entry: RemoteLinkEntry): SlideImportSource {
	return {
		key: persistentLink,
		persistentLink,
		id,
		name: '',
		access: '',
		state: '',
		error: '',
		lastModifiedTime: entry.lastModifiedTime ?? '',
		expanded: false,
		asked: false,
		opening: false,
		outdated: false,
		docWidth: 0,
		docHeight: 0,
		slideParts: [],
		slides: [],
		sections: [],
		thumbnails: new Map(),
		collapsedSections: new Set(),
	};
}
