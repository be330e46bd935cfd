/** The slides of a presentation that follow others. Each remembers what it follows, and what that was like. */

import { createHash } from 'node:crypto';
import { type SlideLinkEntry, slideLinks } from '../../../src/protocol/slides/links';
import { log } from '../../log';
import type { Slide } from '../Slide';
import type { SlidesDocument } from '../SlidesDocument';
import { writeSlides } from '../stored';
import type { StagedSlide } from './Sources';

/** As it is stored with its slide. */
export interface StoredLink {
	unit: SlideLinkEntry['unit'];
	source: string;
	/** Which slide there; or else its index, when whatever stands there is followed. */
	slide?: string;
	index?: number;
	/** Of the slide there when it was read. */
	hash: string;
	/** When the source was saved that was read. */
	time: string;
	/** What the source is called here; of a slide, the one that is followed by its place. */
	name: string;
	/** All slides of a presentation or section have the same, */
	id?: string;
	/** and this: what the whole was like. */
	wholeHash?: string;
}

/** Whether a show leaves it out is another matter. */
export function contentOf(slide: Slide): string {
	return writeSlides([{ ...slide.toStored(), isHidden: false }]);
}

export function hashOf(slides: readonly Pick<StagedSlide, 'id' | 'content'>[], isWhole = false): string {
	const hash = createHash('sha256');
	for (const { id, content } of slides) hash.update(isWhole ? `${id}\n${content}` : content);
	return hash.digest('hex').slice(0, 16);
}

/** What a link follows, among slides of its source. */
export function followed<Found extends { id: string }>(
	slides: readonly Found[],
	{ unit, slide, index }: StoredLink,
): Found[] {
	if (unit !== 'slide') return [...slides];
	const found = index === undefined ? slides.find(({ id }) => id === slide) : slides[index];
	return found ? [found] : [];
}

export class Links {
	/** Slides here have followed others since the document was opened. Most documents never need to look. */
	isUsed = false;
	/** What is followed, as it is now. */
	private readonly hashes = new Map<string, string | null>();

	constructor(private readonly document: SlidesDocument) {}

	get sources(): Set<string> {
		return new Set(this.document.slides.flatMap(({ links }) => links.map(({ source }) => source)));
	}

	/** What the clients are told. */
	get line(): string {
		return slideLinks.write(this.entries());
	}

	/** A source has been stored. */
	noteChange(): void {
		this.hashes.clear();
	}

	slidesOf(id: string): { slide: Slide; link: StoredLink }[] {
		return this.document.slides.flatMap((slide) => {
			const link = slide.links.find((link) => (link.id ?? slide.id) === id);
			return link ? [{ slide, link }] : [];
		});
	}

	private entries(): SlideLinkEntry[] {
		const entries = new Map<string, SlideLinkEntry>();
		for (const slide of this.document.slides) {
			for (const link of slide.links) {
				const { unit, source, hash, wholeHash = hash, time, name, id = slide.id } = link;
				const known = entries.get(id);
				if (known) known.slides.push(slide.id);
				else {
					entries.set(id, {
						id,
						unit,
						source,
						sourceId: '',
						sourceHash: wholeHash,
						currentHash: this.currentHash(link),
						lastModifiedTime: time,
						name,
						slides: unit === 'presentation' ? [slide.id] : [],
					});
				}
			}
		}
		return [...entries.values()];
	}

	/** Worked out once for each time that a source is stored: clients are told of much else. */
	private currentHash(link: StoredLink): string | null {
		const { unit, source, slide, index } = link;
		const key = JSON.stringify(unit === 'slide' ? [source, slide, index] : [source]);
		const known = this.hashes.get(key);
		if (known !== undefined) return known;
		const hash = this.readHash(link);
		this.hashes.set(key, hash);
		return hash;
	}

	private readHash(link: StoredLink): string | null {
		try {
			const source = this.document.sources.find(link.source);
			if (!source) return null;
			const slides = followed(source.slides, link);
			const read = slides.map((slide) => ({ id: slide.id, content: contentOf(slide) }));
			return read.length ? hashOf(read, link.unit !== 'slide') : '';
		} catch (failure) {
			log(`Couldn't read ${link.source}, which slides follow: ${(failure as Error).message}`);
			return null;
		}
	}
}
