/** Slides that come from other presentations, and follow them. */

import { excerpt, leadingWord, MessageError, type MessageForm } from '../../../src/protocol/forms';
import { slideSections } from '../../../src/protocol/parts';
import { insertSlides, slidesInserted } from '../../../src/protocol/slides/inserts';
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
import type { SlidesDocument } from '../SlidesDocument';
import type { SlidesView } from '../SlidesView';
import { editOf } from '../wholeSlides';
import { contentsOf } from './contents';
import { insertStaged } from './inserting';
import type { StagedSlides } from './Sources';
import { updateLinks } from './updating';

export const linkMessages: MessageHandler[] = [
	on(remoteLink, ({ document: { sources } }: SlidesView, { action, link }) => {
		// Keeping and releasing go to one method, told apart by the boolean. The other actions are
		// called by their own name, so each of them needs a method of that name on the sources.
		if (action === 'keep' || action === 'release') sources.keep(link, action === 'keep');
		else sources[action](link);
	}),

	on(remoteCommand, (view: SlidesView, { link, text }) => {
		const source = view.document.sources.connected(link);
		// Questions can be answered only while the source is connected; otherwise the error quotes
		// an excerpt of what was asked.
		if (!source) throw new MessageError(`Not connected to "${link}": ${excerpt(text)}`);
		// Each answer carries the link it came in by, so that the page can match it to the source
		// it asked.
		const answer = (line: string) => view.client.send(remoteAnswer.write({ link, text: line }));
		const word = leadingWord(text);
		if (word === getSourceInfo) answer(sourceInfo.write(infoOf(source)));
		else if (word === 'getslidesections') answer(slideSections.write(source.sections));
		else if (word === exportSlides.prefix) {
			const slides = contentsOf(source, exportSlides.read(text).slides);
			// Slides are put aside here together with their source and its time of saving. The key
			// that comes back is the file that an insert or an update names later, which is how
			// both find these slides again. When none of the wanted slides exist, nothing is put
			// aside and the answer has no file.
			const staged = { source: link, savedAt: view.document.sources.savedAt(link), slides };
			answer(exportedSlides.write(slides.length ? { file: view.document.sources.staged.put(staged) } : {}));
		} else if (word === previewRequest.prefix) {
			const request = previewRequest.read(text);
			checkPreview(request);
			// Drawing isn't waited for, so other messages can be handled meanwhile. A part that
			// the source doesn't have gets no answer.
			if (source.hasPart(request.part)) void sendPreview(view, link, source, request);
		} else throw new MessageError(`No question to a source: ${excerpt(text)}`);
	}),

	answered(insertSlides, slidesInserted, 'inserted', insertStaged),
	answered(updateSlideLinks, slideLinksUpdated, 'updated', updateLinks),

	on(breakSlideLink, (view: SlidesView, { id, withContents }) => {
		const { document } = view;
		const slides = document.links.slidesOf(id);
		// Without linked slides no edit is begun, so there is no empty step to undo.
		if (!slides.length) return;
		const edit = editOf(view);
		for (const { slide, link } of slides) {
			// Links are compared by identity. Of a slide with links A and B, breaking B leaves A;
			// with the contents, the slide loses both.
			document.setLinks(edit, slide, withContents ? [] : slide.links.value.filter((other) => other !== link));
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
		// Failure is noted before anything is tried. If the staged slides are gone or the action
		// throws, this answer stays; only when the action returns does the second call put the
		// good end under the same prefix.
		tell({ status: 'failed' } as { status: string } & Partial<Result>);
		const staged = view.document.sources.staged.get(file);
		if (!staged) throw new MessageError(`Nothing was written for: ${excerpt(form.write(request))}`);
		tell({ status, ...act(view, staged, request) });
	});
}

function infoOf({ slides, slideSize }: SlidesDocument) {
	const { width: docWidth, height: docHeight } = slideSize.value;
	// The id of a slide serves both as its part and as its guid.
	return {
		docWidth,
		docHeight,
		slides: slides.map(({ id, name }) => ({ part: id, name: name.value, guid: id })),
	};
}

async function sendPreview(
	view: SlidesView,
	link: string,
	source: SlidesDocument,
	request: ReturnType<typeof previewRequest.read>,
): Promise<void> {
	const { line, picture } = await drawPreview(source, request, view.onDark);
	// Line and picture travel in one binary message, with the link in the text before the picture.
	view.client.sendBinary(remoteAnswer.write({ link, text: line }), picture);
}
