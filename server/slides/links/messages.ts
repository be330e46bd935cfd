/** Slides that come from other presentations, and follow them. */

import { randomUUID } from 'node:crypto';
import { excerpt, leadingWord, MessageError, type MessageForm } from '../../../src/protocol/forms';
import { slideSections } from '../../../src/protocol/parts';
import { type InsertRequest, insertSlides, slidesInserted } from '../../../src/protocol/slides/inserts';
import { breakSlideLink, slideLinksUpdated, updateSlideLinks } from '../../../src/protocol/slides/links';
import {
	exportedSlides,
	exportSlides,
	getSourceInfo,
	remoteAnswer,
	remoteCommand,
	remoteLink,
	sourceInfo,
} from '../../../src/protocol/slides/sources';
import { previewRequest } from '../../../src/protocol/tiles';
import { type MessageHandler, on } from '../../messages/handler';
import { checkPreview, drawPreview } from '../../messages/tiles';
import type { Edit } from '../../text/TextModel';
import { SLIDE } from '../Slide';
import type { SlidesDocument } from '../SlidesDocument';
import type { SlidesView } from '../SlidesView';
import { readSlides } from '../stored';
import { editOf } from '../wholeSlides';
import { contentOf, followed, hashOf, type StoredLink } from './Links';
import type { StagedSlide, StagedSlides } from './Sources';

export const linkMessages: MessageHandler[] = [
	on(remoteLink, ({ document: { sources } }: SlidesView, { action, link }) => {
		if (action === 'keep' || action === 'release') sources.keep(link, action === 'keep');
		else sources[action](link);
	}),

	on(remoteCommand, (view: SlidesView, { link, text }) => {
		const source = view.document.sources.connected(link);
		if (!source) throw new MessageError(`Not connected to "${link}": ${excerpt(text)}`);
		const answer = (line: string) => view.client.send(remoteAnswer.write({ link, text: line }));
		const word = leadingWord(text);
		if (word === getSourceInfo) answer(sourceInfo.write(infoOf(source)));
		else if (word === 'getslidesections') answer(slideSections.write([]));
		else if (word === exportSlides.prefix) {
			const slides = stage(source, exportSlides.read(text).slides);
			const staged = { source: link, savedAt: view.document.sources.savedAt(link), slides };
			answer(exportedSlides.write(slides.length ? { file: view.document.sources.staged.put(staged) } : {}));
		} else if (word === previewRequest.prefix) {
			const request = previewRequest.read(text);
			checkPreview(request);
			if (source.hasPart(request.part)) void sendPreview(view, link, source, request);
		} else throw new MessageError(`No question to a source: ${excerpt(text)}`);
	}),

	answered(insertSlides, slidesInserted, 'inserted', insertStaged),
	answered(updateSlideLinks, slideLinksUpdated, 'updated', updateLinks),

	on(breakSlideLink, (view: SlidesView, { id, withContents }) => {
		const { document } = view;
		const slides = document.links.slidesOf(id);
		if (!slides.length) return;
		const edit = editOf(view);
		for (const { slide, link } of slides) {
			document.setLinks(edit, slide, withContents ? [] : slide.links.filter((other) => other !== link));
		}
	}),
];

/** People are told how it has ended, also when they come back after a cut. */
function answered<Request extends { file: string }, Result>(
	form: MessageForm<Request>,
	answer: MessageForm<{ status: string; file?: string } & Partial<Result>>,
	status: string,
	act: (view: SlidesView, staged: StagedSlides, request: Request) => Result,
): MessageHandler {
	return on(form, (view: SlidesView, request) => {
		const { file } = request;
		const tell = (end: { status: string } & Partial<Result>) =>
			view.importAnswers.set(answer.prefix, answer.write({ ...end, file }));
		tell({ status: 'failed' } as { status: string } & Partial<Result>);
		const staged = view.document.sources.staged.get(file);
		if (!staged) throw new MessageError(`Nothing was written for: ${excerpt(form.write(request))}`);
		tell({ status, ...act(view, staged, request) });
	});
}

function infoOf({ slides }: SlidesDocument) {
	const { width: docWidth, height: docHeight } = SLIDE;
	return { docWidth, docHeight, slides: slides.map(({ id }) => ({ part: id, name: '', guid: id })) };
}

async function sendPreview(
	view: SlidesView,
	link: string,
	source: SlidesDocument,
	request: ReturnType<typeof previewRequest.read>,
): Promise<void> {
	const { line, picture } = await drawPreview(source, request, view.onDark);
	view.client.sendBinary(remoteAnswer.write({ link, text: line }), picture);
}

/** Without ids, all slides. */
function stage({ slides }: SlidesDocument, ids?: readonly string[]): StagedSlide[] {
	const chosen = ids ? ids.flatMap((id) => slides.find((slide) => slide.id === id) ?? []) : slides;
	return chosen.map((slide) => {
		const { id, isHidden } = slide;
		return { id, index: slides.indexOf(slide), isHidden, content: contentOf(slide) };
	});
}

function insertStaged(view: SlidesView, staged: StagedSlides, request: InsertRequest): { count: number } {
	const { document } = view;
	const { slides } = staged;
	const whole = request.whole && { id: randomUUID(), wholeHash: hashOf(slides, true), name: request.whole };
	const follow = ({ index, ...slide }: StagedSlide): StoredLink[] => {
		if (!request.link && !whole) return [];
		if (whole) return [{ ...linkTo(staged, slide), unit: 'presentation', ...whole }];
		const place = { slide: undefined, index, name: `Slide ${index + 1}` };
		return [{ ...linkTo(staged, slide), ...(request.byPosition && place) }];
	};
	const stored = slides.map((slide) => ({ ...read(slide), links: follow(slide) }));
	const edit = editOf(view);
	const first = Math.max(0, Math.min(request.after + 1, document.slides.length));
	const inserted = stored.map((slide, i) => document.insert(edit, first + i, slide));
	if (stored.some(({ links }) => links.length)) document.sources.find(staged.source)?.keepIds();
	// The next ones come behind them.
	view.selected.clear();
	view.show(inserted.at(-1)!);
	return { count: inserted.length };
}

function read({ content, isHidden }: StagedSlide) {
	return { ...readSlides(content)[0], isHidden };
}

function linkTo({ source, savedAt }: StagedSlides, { id, content }: Pick<StagedSlide, 'id' | 'content'>) {
	const hash = hashOf([{ id, content }]);
	return { unit: 'slide', source, slide: id, hash, time: savedAt, name: '' } as const;
}

/** What hasn't changed in the source stays, with all that was done to it here. */
function updateLinks(view: SlidesView, staged: StagedSlides, { ids }: { ids: string[] }) {
	const { document } = view;
	const notUpdated: string[] = [];
	let count = 0;
	let begun: Edit | undefined;
	const edit = () => {
		begun ??= editOf(view);
		return begun;
	};
	for (const id of ids) {
		const slides = document.links.slidesOf(id).filter(({ link }) => link.source === staged.source);
		const found = slides.length ? followed(staged.slides, slides[0].link) : [];
		if (!found.length) notUpdated.push(id);
		else if (slides[0].link.unit === 'slide') {
			const [{ slide, link }] = slides;
			const { hash, time } = linkTo(staged, found[0]);
			if (hash === link.hash) continue;
			document.takeOver(edit(), slide, read(found[0]));
			document.setLinks(edit(), slide, replace(slide.links, link, { ...link, hash, time }));
			count++;
		} else count += updateWhole(document, edit, slides, staged);
	}
	return { source: staged.source, count, notUpdated };
}

const replace = (links: readonly StoredLink[], old: StoredLink, link: StoredLink) =>
	links.map((other) => (other === old ? link : other));

/** A presentation within this one gets the slides that are new there, and loses those that are gone. */
function updateWhole(
	document: SlidesDocument,
	edit: () => Edit,
	slides: ReturnType<SlidesDocument['links']['slidesOf']>,
	staged: StagedSlides,
): number {
	const [{ link: first }] = slides;
	const wholeHash = hashOf(staged.slides, true);
	if (wholeHash === first.wholeHash) return 0;
	let count = 0;
	let index = document.slides.indexOf(slides[0].slide);
	for (const each of staged.slides) {
		const known = slides.find(({ link }) => link.slide === each.id);
		const { hash, time, slide: id } = linkTo(staged, each);
		const link = { ...first, slide: id, hash, time, wholeHash };
		if (known) {
			const { slide, link: old } = known;
			if (hash !== old.hash) document.takeOver(edit(), slide, read(each));
			if (hash !== old.hash) count++;
			document.setLinks(edit(), slide, replace(slide.links, old, link));
			index = document.slides.indexOf(slide) + 1;
		} else {
			document.insert(edit(), index++, { ...read(each), links: [link] });
			count++;
		}
	}
	const gone = slides.filter(({ link }) => !staged.slides.some(({ id }) => id === link.slide));
	for (const { slide } of gone) if (document.remove(edit(), slide)) count++;
	return count;
}
