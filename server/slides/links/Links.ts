/** The slides of a presentation that follow others. Each remembers what it follows, and what that was like. */

import { type SlideLinkEntry, slideLinks } from '../../../src/protocol/slides/links';
import { log } from '../../log';
import type { Slide } from '../Slide';
import type { SlidesDocument } from '../SlidesDocument';
import { contentsOf, followed, hashOf, hashOfAll } from './contents';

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
	/** Of what is followed. A slide has one when it goes by its place. */
	name: string;
	/** Of the section here, or of the presentation within this one: all its slides have the same, */
	id?: string;
	/** this, which says what the whole was like, */
	wholeHash?: string;
	/** and the id of the section there. */
	sourceSection?: string;
}

export interface LinkedSlide {
	slide: Slide;
	link: StoredLink;
}

export class Links {
	/** Slides here have followed others since the document was opened. Most documents never need to look. */
	isUsed = false;
	/** What is followed, as it is now. */
	private readonly hashes = new Map<string, string | null>();

	constructor(private readonly document: SlidesDocument) {}

	get sources(): Set<string> {
		return new Set(this.all.map(({ link }) => link.source));
	}

	/** What the clients are told. */
	get line(): string {
		return slideLinks.write(this.entries());
	}

	/** A source has been stored. */
	noteChange(): void {
		this.hashes.clear();
	}

	slidesOf(id: string): LinkedSlide[] {
		return this.all.filter(({ slide, link }) => (link.id ?? slide.id) === id);
	}

	/** A slide that was taken out of its section no longer follows that. */
	private get all(): LinkedSlide[] {
		return this.document.slides.flatMap((slide) =>
			slide.links.value
				.filter(({ unit, id }) => unit !== 'section' || id === slide.section.value?.id)
				.map((link) => ({ slide, link })),
		);
	}

	private entries(): SlideLinkEntry[] {
		const entries = new Map<string, SlideLinkEntry>();
		for (const { slide, link } of this.all) {
			const { unit, source, sourceSection = '', hash, wholeHash = hash, time, name, id = slide.id } = link;
			const entry = entries.get(id) ?? {
				...{ id, unit, source, sourceId: sourceSection, sourceHash: wholeHash },
				...{ currentHash: this.currentHash(link), lastModifiedTime: time, name, slides: [] },
			};
			if (unit === 'presentation') entry.slides.push(slide.id);
			entries.set(id, entry);
		}
		return [...entries.values()];
	}

	/** Worked out once for each time that a source is stored: clients are told of much else. */
	private currentHash(link: StoredLink): string | null {
		const { unit, source, slide, index, sourceSection } = link;
		const key = JSON.stringify([unit, source, ...(unit === 'slide' ? [slide, index] : [sourceSection])]);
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
			const isById = link.unit === 'slide' && link.index === undefined;
			const found = followed(contentsOf(source, isById ? [link.slide!] : undefined), link);
			if (!found.length) return '';
			return link.unit === 'slide' ? hashOf(found[0]) : hashOfAll(found);
		} catch (failure) {
			log(`Couldn't read ${link.source}, which slides follow: ${(failure as Error).message}`);
			return null;
		}
	}
}
