/** The file of a presentation. It is stored every few letters, when most slides are as they were: their lines are kept. */

import type { SlideSection } from '../../src/protocol/parts';
import type { Slide } from './Slide';
import type { SlidesDocument } from './SlidesDocument';
import { repeatOf } from './show/settings';
import { type StoredSlide, writeMaster, writeSlide } from './stored';

interface WrittenSlide {
	/** Where its objects lead. */
	readonly links: readonly string[];
	/** Slides to which any object leads stand in the file with their ids. */
	isLedTo?: boolean;
	text?: string;
}

/** As long as the slides are the same, in the same order. */
export class WrittenSlides {
	private readonly known = new Map<Slide, WrittenSlide>();

	constructor(private readonly document: SlidesDocument) {}

	/** Something on it has changed. */
	forget(slide: Slide): void {
		this.known.delete(slide);
	}

	write(): string {
		const { known, document } = this;
		const { slides, master } = document;
		const beginnings = new Map(document.sections.map((section) => [section.startIndex, section]));
		for (const slide of slides) {
			if (known.has(slide)) continue;
			const links = slide.objects.objects.flatMap(({ fields: { link } }) => link ?? []);
			known.set(slide, { links });
		}
		const leadsTo = new Set(Array.from(known.values(), ({ links }) => links).flat());
		const texts = slides.map((slide, index) => {
			const written = known.get(slide)!;
			const isLedTo = leadsTo.has(`#${slide.id}`);
			if (written.text === undefined || written.isLedTo !== isLedTo) {
				const stored = this.stored(slide, index, isLedTo, beginnings.get(index));
				written.text = writeSlide(stored, index === 0);
				written.isLedTo = isLedTo;
			}
			return written.text;
		});
		return texts.join('') + writeMaster(master.objectsToStore());
	}

	private stored(slide: Slide, index: number, isLedTo: boolean, section?: SlideSection): StoredSlide {
		const { slideSize, showSettings } = this.document;
		const { id, keepsId, links } = slide;
		const isFollowing = links.value.some((link) => link.id === section?.id);
		return {
			...slide.toStored(),
			size: index === 0 ? slideSize.value : undefined,
			repeat: index === 0 ? repeatOf(showSettings.value) : undefined,
			id: keepsId || isLedTo ? id : undefined,
			links: links.value,
			section: section?.name,
			sectionId: keepsId || isFollowing ? section?.id : undefined,
		};
	}
}
