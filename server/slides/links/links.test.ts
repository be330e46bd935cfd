/*
 * Plays people who work on two presentations of one running server, and checks what the protocol
 * tells them. A client subscribes to the original, has slides of it exported to a staged file, and
 * inserts that by its name. Another client then changes the original, which shows as a link whose
 * current hash differs from the one stored with it, until an update takes a new export. The steps
 * wait for messages, because each depends on what the server has done before.
 */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, test } from 'vitest';
import type { MessageForm } from '../../../src/protocol/forms';
import { textInput, vyx } from '../../../src/protocol/input';
import { getSlideSections, moveSelectedParts, slideSections } from '../../../src/protocol/parts';
import { type DocumentStatus, load, status, statusUpdate } from '../../../src/protocol/session';
import { insertSlides, slidesInserted } from '../../../src/protocol/slides/inserts';
import {
	breakSlideLink,
	type SlideLinkEntry,
	slideLinks,
	slideLinksUpdated,
	updateSlideLinks,
} from '../../../src/protocol/slides/links';
import {
	exportedSlides,
	exportSlides,
	getSourceInfo,
	remoteAnswer,
	remoteCommand,
	remoteLink,
	remoteLinks,
	type SourceInfo,
	sourceInfo,
} from '../../../src/protocol/slides/sources';
import { previewRequest } from '../../../src/protocol/tiles';
import { TestClient } from '../../TestClient';
import { TestServer } from '../../TestServer';

const ORIGINAL = 'original.slides';
/**
 * The second slide has notes and a shape as well, to show that more than its text comes along.
 */
const decks = {
	[ORIGINAL]:
		'# One\n---\n# Two\n--- notes\nSlowly\n--- objects\n{"id":3,"kind":"shape","shape":"BasicShapes.rectangle","transform":[900,0,0,900,5000,5000]}\n---\n# Three\n',
	'talk.slides': '# Hello\n---\n# Goodbye\n',
};

/**
 * Each test starts its own before it calls any of the helpers, which reach the server through this
 * variable.
 */
let server: TestServer;

afterEach(() => server.end());

/**
 * Waits for the status, so that the document is loaded and the ids are those from before any
 * change. Every call is one more person at the document.
 */
async function open(document: string): Promise<{ client: TestClient; ids: string[] }> {
	const client = await TestClient.connect(server.address);
	client.send(load.write({ url: `samples/${document}` }));
	return { client, ids: idsOf(await client.next(status)) };
}

const idsOf = ({ parts }: DocumentStatus) => parts!.map(({ part }) => part as string);

/**
 * Answers of all kinds come in the same message, so the right one is told by the prefix of its
 * form.
 */
async function ask<Answer>(client: TestClient, text: string, form: MessageForm<Answer>): Promise<Answer> {
	client.send(remoteCommand.write({ link: ORIGINAL, text }));
	return form.read((await client.next(remoteAnswer, (answer) => answer.text.startsWith(form.prefix))).text);
}

/**
 * Nothing is asked of the source before the list calls it connected.
 */
async function subscribe(client: TestClient): Promise<SourceInfo> {
	client.send(remoteLink.write({ action: 'subscribe', link: ORIGINAL }));
	const isConnected = ({ persistentLink, state }: { persistentLink?: string; state?: string }) =>
		persistentLink === ORIGINAL && state === 'connected';
	await client.next(remoteLinks, (list) => list.some(isConnected));
	return ask(client, getSourceInfo, sourceInfo);
}

/**
 * Gives the name of the staged file. Without ids it holds all slides.
 */
async function take(client: TestClient, slides?: string[]): Promise<string> {
	return (await ask(client, exportSlides.write({ slides }), exportedSlides)).file!;
}

/**
 * What the tests start from: followers of single slides, by id. A section or a name for the whole
 * turns them into followers of that.
 */
const plain = {
	source: ORIGINAL,
	link: true,
	byPosition: false,
	keepDesign: false,
	section: null,
	whole: '',
};
/**
 * Compares what was read with what is there now. A source that can't be found has null for the
 * latter, and so counts as outdated too.
 */
const isOutdated = ({ sourceHash, currentHash }: SlideLinkEntry) => sourceHash !== currentHash;

test('slides come from another presentation, follow it, and keep their ids', async () => {
	server = await TestServer.start(decks);
	const { client, ids } = await open('talk.slides');
	const { slides } = await subscribe(client);
	expect(slides).toHaveLength(3);
	const preview = { width: 160, height: 90, tileposx: 0, tileposy: 0, tilewidth: 15840, tileheight: 8910 };
	const text = previewRequest.write({ nviewid: 0, part: slides[1].part, mode: 0, ...preview, id: '1' });
	client.send(remoteCommand.write({ link: ORIGINAL, text }));
	const { line, payload } = await client.nextRaw(remoteAnswer.prefix);
	expect(line).toContain(' id=1');
	// The first byte of a PNG is no letter; the three behind it spell its name.
	expect(Buffer.from(payload!).toString('latin1', 1, 4)).toBe('PNG');

	const file = await take(client, [slides[0].part, slides[1].part]);
	client.send(insertSlides.write({ ...plain, file, after: 0 }));
	const after = idsOf(await client.next(statusUpdate));
	// Inserted after index 0, the two new slides stand at 1 and 2, between the old ones.
	expect([after[0], after[3]]).toEqual(ids);
	const links = await client.next(slideLinks);
	// The link of a single slide goes by the id of the slide here, not by that of its original.
	expect(links.map(({ id }) => id)).toEqual(after.slice(1, 3));
	expect(links.filter(isOutdated)).toEqual([]);
	expect(await client.next(slidesInserted)).toMatchObject({ status: 'inserted', count: 2, file });

	// Somebody changes the original.
	const { client: author, ids: originals } = await open(ORIGINAL);
	author.send(vyx.write({ command: '.vyx:SelectAll' }));
	author.input(textInput, { id: '0', text: 'First' });
	// Each slide has a hash of its own, so a new title on the first leaves the second up to date.
	expect((await client.next(slideLinks)).filter(isOutdated)).toMatchObject([{ id: after[1] }]);

	// Exports again each time, since a staged file keeps the slides as they were when it was
	// written.
	const update = async () => {
		const ids = after.slice(1, 3);
		client.send(updateSlideLinks.write({ source: ORIGINAL, file: await take(client), ids }));
		return client.next(slideLinksUpdated);
	};
	// Both links are named, but only the changed slide is counted, and the other isn't reported as
	// a failure.
	expect(await update()).toMatchObject({ status: 'updated', count: 1, notUpdated: [] });
	const stored = () => {
		server.store();
		return server.read('talk.slides');
	};
	expect(stored()).toMatch(/Hello.*First.*Two.*Slowly.*rectangle.*Goodbye/s);
	// Undo brings back the old hash together with the old contents, so the link is outdated once
	// more.
	client.send(vyx.write({ command: '.vyx:Undo' }));
	expect((await client.next(slideLinks)).filter(isOutdated)).toMatchObject([{ id: after[1] }]);
	expect(stored()).toMatch(/Hello.*One.*Two/s);

	client.send(breakSlideLink.write({ id: after[1], withContents: false }));
	expect(await client.next(slideLinks)).toHaveLength(1);

	// The slide that is followed is known again after a restart.
	await server.restart();
	// The link that is left belongs to the second slide, which nobody has changed. Its hash can
	// only be found if the original still knows that slide by the same id.
	const { client: later } = await open('talk.slides');
	expect(await later.next(slideLinks)).toMatchObject([
		{ source: ORIGINAL, currentHash: links[1].sourceHash },
	]);
	expect((await open(ORIGINAL)).ids).toEqual(originals);
});

test('a presentation within another gets new slides and loses old ones', async () => {
	server = await TestServer.start(decks);
	const { client } = await open('talk.slides');
	await subscribe(client);
	// All three slides share one link id, so they make a single entry that lists them.
	client.send(insertSlides.write({ ...plain, file: await take(client), after: 1, whole: 'Original' }));
	const [{ id, slides }] = await client.next(slideLinks);
	expect(slides).toHaveLength(3);
	const { client: author } = await open(ORIGINAL);
	// The author is on the first slide. Once that is deleted, the new page comes behind "Two",
	// which leaves "Two", the new one and "Three".
	author.send(vyx.write({ command: '.vyx:DeletePage' }));
	author.send(vyx.write({ command: '.vyx:InsertPage' }));
	await client.next(slideLinks, ([link]) => isOutdated(link));
	client.send(updateSlideLinks.write({ source: ORIGINAL, file: await take(client), ids: [id] }));
	const [updated] = await client.next(slideLinks, ([link]) => !isOutdated(link));
	// The slides that remain keep their ids here, now at the first and last place, with the new
	// one between them.
	expect([updated.slides[0], updated.slides[2]]).toEqual(slides.slice(1));
	expect(await client.next(slideLinksUpdated)).toMatchObject({ count: 2 });
});

test('a section stands by itself, and follows its original through moves and a restart', async () => {
	const sections = '--- section=Start\n# One\n---\n# Two\n--- section=End\n# Three\n';
	server = await TestServer.start({ ...decks, [ORIGINAL]: sections });
	const { client, ids } = await open('talk.slides');
	const { slides } = await subscribe(client);
	const [section] = await ask(client, getSlideSections, slideSections);
	const file = await take(client, [slides[0].part, slides[1].part]);
	client.send(insertSlides.write({ ...plain, file, after: 0, section }));
	const [, one, two] = idsOf(await client.next(statusUpdate));
	const [link] = await client.next(slideLinks);
	expect(link).toMatchObject({ unit: 'section', name: 'Start', sourceId: section.id });
	// "Goodbye" gets a section of its own from index 3. Otherwise it would have become part of the
	// inserted one.
	client.send(getSlideSections);
	expect(await client.next(slideSections)).toMatchObject([
		{ id: link.id, name: 'Start', startIndex: 1, slideCount: 2 },
		{ startIndex: 3, slideCount: 1 },
	]);

	const { client: author } = await open(ORIGINAL);
	// Only the order changes. That is enough, because the hash of a section takes in the ids and
	// texts of its slides one after the other.
	author.send(moveSelectedParts.write({ position: 1 }));
	await client.next(slideLinks, ([link]) => isOutdated(link));
	client.send(updateSlideLinks.write({ source: ORIGINAL, file: await take(client), ids: [link.id] }));
	// The same two slides have changed places, with no new ids, and those around them stay where
	// they were.
	expect(idsOf(await client.next(statusUpdate))).toEqual([ids[0], two, one, ids[1]]);
	await client.next(slideLinks, ([link]) => !isOutdated(link));

	await server.restart();
	const { client: later } = await open('talk.slides');
	const [again] = await later.next(slideLinks);
	// A link to a section only counts while its id is that of the section around the slide, so
	// both have to come back from the file alike.
	expect([again.id, isOutdated(again)]).toEqual([link.id, false]);
	later.send(getSlideSections);
	expect(await later.next(slideSections)).toMatchObject([{ id: link.id }, {}]);
});

test('what is not listed, not there any more or not to be changed brings no slides', async () => {
	server = await TestServer.start(decks);
	const { client } = await open('talk.slides');
	// A path out of the folder, a file of another kind, the presentation itself, and one that
	// doesn't exist.
	for (const link of ['../package.json', 'welcome.txt', 'talk.slides', 'none.slides']) {
		client.send(remoteLink.write({ action: 'subscribe', link }));
		client.send(remoteCommand.write({ link, text: getSourceInfo }));
	}
	client.send(insertSlides.write({ ...plain, file: 'none', after: 0 }));
	expect(await client.next(slidesInserted)).toEqual({ status: 'failed', file: 'none' });

	await subscribe(client);
	const file = await take(client);
	// The file is a good one this time, so it is the missing permission that makes this fail.
	const reader = await TestClient.open(server.address, 'samples/talk.slides?permission=readonly');
	reader.send(insertSlides.write({ ...plain, file, after: 0 }));
	expect(await reader.next(slidesInserted)).toMatchObject({ status: 'failed' });

	rmSync(join(server.storage, ORIGINAL));
	// The command makes the server look for the source again. As nobody has kept it and no slide
	// follows it, it leaves the list altogether instead of being called missing.
	client.send(remoteCommand.write({ link: ORIGINAL, text: exportSlides.write({}) }));
	expect((await client.next(remoteLinks)).some(({ persistentLink }) => persistentLink === ORIGINAL)).toBe(
		false,
	);
	// None of these attempts has changed what is stored.
	expect(server.read('talk.slides')).toBe(decks['talk.slides']);
});
