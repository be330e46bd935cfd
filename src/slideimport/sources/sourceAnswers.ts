/** What the sources of the import pane answer: which slides they have, and in which sections. */

import { app } from '../../core/app';
import type { SlideSection } from '../../protocol/parts';
import { type SourceInfo, sourceInfo } from '../../protocol/slides/sources';
import type { SlideImportPane } from '../pane/SlideImportPane';
import type { SlideImportSource } from './SlideImportSource';

/**
 * The methods run with the pane as `this`. `onRemoteResult` hands each answer on by its first
 * word, and what is read from it is stored in the source. The slides and the sections come in
 * separate answers, and `wholeSectionOf` brings the two together when picks are to go in as a
 * section.
 */
export const sourceAnswers = {
	/** An answer to the request for a file is not for here: see `SourceExports`. */
	onRemoteResult(
		this: SlideImportPane,
		answer: { source: string; textMsg?: string; imgBytes?: Uint8Array; imgIndex?: number },
	): void {
		const { textMsg = '', imgBytes, imgIndex = 0 } = answer;
		const source = this.findSource(answer.source);
		// What it said before it went away belongs to slides that are gone.
		if (source?.state !== 'connected') return;
		// The pattern also matches nothing at all, so there is a match even for an empty text.
		// "slidesections:[]" is split into "slidesections:" and "[]".
		const word = /^\w*:?/.exec(textMsg)![0];
		const rest = textMsg.slice(word.length);
		if (word === sourceInfo.prefix) this.onRemotePresentationInfo(source, rest);
		else if (word === 'slidesections:') this.onRemoteSlideSections(source, rest);
		else if (word === 'tile:') this.onRemoteThumbnail(source, textMsg, imgBytes, imgIndex);
		else if (word === 'zstdvectorthumbnail:') {
			this.onRemoteVectorThumbnail(source, textMsg, imgBytes, imgIndex);
		}
	},

	onRemotePresentationInfo(this: SlideImportPane, source: SlideImportSource, json: string): void {
		let info: ReturnType<typeof readInfo>;
		try {
			info = readInfo(json);
		} catch (error) {
			app.console.error(`Bad remote presentationinfo: ${error}`);
			return;
		}
		const { docWidth, docHeight, slideParts } = info;
		const isSameSize = docWidth === source.docWidth && docHeight === source.docHeight;
		// The ids are compared in their order, so a slide that has only moved makes a difference
		// as well.
		const isOther = !isSameSize || slideParts.join(' ') !== source.slideParts.join(' ');
		// This must come before the new info is assigned: `movePicks` needs the old ids to find
		// out which slides the picked indices meant.
		if (isOther) this.movePicks(source, slideParts);
		Object.assign(source, info);
		const { session } = this;
		if (this.isActive(source)) {
			// The count is set first because `slidesShown` fires an event, and whoever listens
			// should find the new number. That call also makes the session ready, without which it
			// turns inserts away.
			session.slideCount = source.slides.length;
			session.slidesShown();
		}
		// After a save the ids and the size can be the same while the slides look different, so
		// `outdated` alone is reason enough.
		if (isOther || source.outdated) this.refreshAllThumbnails(source);
		source.outdated = false;
		this.redraw();
	},

	/** Slides stay picked wherever they are now. */
	movePicks(this: SlideImportPane, source: SlideImportSource, newSlideParts: readonly string[]): void {
		const move = (picks: Iterable<number>) =>
			Array.from(picks).flatMap((index) => {
				// With old ids a, b, c and new ids c, a, the picks 0 and 2 become 1 and 0. A pick
				// of b is dropped, and so is one whose slide has no id.
				const part = source.slideParts[index];
				const now = part ? newSlideParts.indexOf(part) : -1;
				return now < 0 ? [] : now;
			});
		const picks = this.picks.get(source.key);
		// The picks of the active source live in the session, those of the others in `picks`, so
		// just one of the two is changed.
		if (this.isActive(source)) this.session.setSelection(move(this.session.selection));
		else if (picks) this.picks.set(source.key, new Set(move(picks)));
	},

	onRemoteSlideSections(this: SlideImportPane, source: SlideImportSource, json: string): void {
		try {
			// If parsing or reading throws, nothing is assigned and the sections from before stay.
			source.sections = readSections(JSON.parse(json));
		} catch (error) {
			app.console.error(`Bad remote slidesections: ${error}`);
			return;
		}
		this.redraw();
	},

	/** The last one that begins at the slide or before it. */
	sectionOf(this: SlideImportPane, source: SlideImportSource, index: number): SlideSection | undefined {
		// This relies on sections sorted by their start. With starts at 0, 3 and 7, slide 5
		// belongs to the one at 3; a slide before the first start has none.
		return source.sections.findLast(({ startIndex }) => startIndex <= index);
	},

	/** The section that these slides are, from its first to its last. */
	wholeSectionOf(
		this: SlideImportPane,
		source: SlideImportSource,
		slides: readonly number[],
	): SlideSection | undefined {
		const { linkToSource, canLink, linkByPosition } = this.session;
		// What follows a place belongs to no section there.
		if (!slides.length || (linkToSource && canLink && linkByPosition)) return undefined;
		const section = this.sectionOf(source, slides[0]);
		// The slides must be in ascending order. For a section that starts at 3 and has 4 slides,
		// 3, 4, 5, 6 match, while 3, 4, 6, 7 fail at the third. An empty id, which `readSections`
		// gives when there is none, never counts as a whole section.
		const isWhole =
			section?.id &&
			section.slideCount === slides.length &&
			slides.every((slide, i) => slide === section.startIndex + i);
		return isWhole ? section : undefined;
	},

	pickedSection(this: SlideImportPane): SlideSection | undefined {
		const source = this.activeSource();
		// A set keeps the order in which slides were picked, but `wholeSectionOf` compares them
		// place by place.
		const picked = [...this.session.selection].sort((a, b) => a - b);
		return source && this.wholeSectionOf(source, picked);
	},
};

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');
const numberOf = (value: unknown) => (typeof value === 'number' && Number.isFinite(value) ? value : 0);

function readInfo(json: string) {
	// `null` or broken JSON throws here, and the caller then leaves the source as it was. Slides
	// that aren't a list count as none.
	const { docWidth, docHeight, slides }: Partial<SourceInfo> = JSON.parse(json);
	const list = Array.isArray(slides) ? slides : [];
	// `slideParts` and `slides` run in parallel: an index that is picked in one finds its id in
	// the other.
	return {
		docWidth: numberOf(docWidth),
		docHeight: numberOf(docHeight),
		slideParts: list.map(({ part }) => textOf(part)),
		slides: list.map(({ name, guid }, index) => ({ index, name: textOf(name), guid: textOf(guid) })),
	};
}

function readSections(list: unknown): SlideSection[] {
	if (!Array.isArray(list)) return [];
	return list.map(({ name, id, startIndex, slideCount }: Partial<SlideSection>) => ({
		name: textOf(name),
		id: textOf(id),
		startIndex: numberOf(startIndex),
		slideCount: numberOf(slideCount),
	}));
}
