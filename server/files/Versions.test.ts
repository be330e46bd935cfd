/*
 * Checks which versions are left after saving, under different wishes for number, age and size.
 * The files lie in new temporary folders, so the tests share nothing. What is kept is read back
 * through `describe`, newest first.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { readVersionSettings } from '../../src/protocol/versionSettings';
import { leaveVersions, sizeOfVersions, Versions } from './Versions';

const epoch = new Date(0).toISOString();

test('as many versions are kept as somebody wants, and none where they want none', () => {
	const file = join(mkdtempSync(join(tmpdir(), 'vexa-versions-')), 'a.versions');
	const versions = new Versions(file, { dateTime: epoch, author: '', content: 'opened' });
	const kept = () => versions.describe().map(({ id }) => versions.find(id)!.content);
	versions.keep('a', 'Ada', readVersionSettings({ isKept: false }));
	versions.keep('b'.repeat(1_000_001), 'Ada', readVersionSettings({ megabytes: 1 }));
	// The first wish keeps nothing, and the second text is one character over a megabyte. The
	// opened text isn't listed either, as it is only written along with a first version.
	expect(kept()).toEqual([]);
	versions.keep('c', 'Ada', readVersionSettings({ minutes: 5 }));
	versions.keep('d', 'Ada', readVersionSettings({ minutes: 5 }));
	// `d` comes within five minutes of `c` and is left out.
	expect(kept()).toEqual(['c', 'opened']);
	// With -1 minutes there is no waiting, and room for two pushes out `opened`.
	versions.keep('e', 'Ada', readVersionSettings({ most: 2, minutes: -1 }));
	expect(kept()).toEqual(['e', 'c']);
});

test('the oldest versions of all documents make room for new ones, and deleted ones stay away', () => {
	const folder = mkdtempSync(join(tmpdir(), 'vexa-versions-'));
	const [one, two] = ['one', 'two'].map(
		(name) => new Versions(join(folder, `${name}.versions`), { dateTime: epoch, author: '', content: name }),
	);
	const authors = (versions: Versions) => versions.describe().map(({ author }) => author);
	const wishes = readVersionSettings({ megabytesOfAll: 1 });
	// Only the date is faked, so that each version is a second younger than the one before.
	vi.useFakeTimers({ toFake: ['Date'] });
	for (const [i, versions] of [one, two, one].entries()) {
		vi.setSystemTime(1000 * (i + 1));
		versions.keep(String(i).repeat(400_000), `Ada ${i}`, wishes);
	}
	vi.useRealTimers();
	// Three texts of 400,000 characters are more than a megabyte. The two opened ones go first,
	// being dated 1970, then `Ada 0`; the remaining two fit.
	expect([authors(one), authors(two)]).toEqual([['Ada 2'], ['Ada 1']]);
	expect(sizeOfVersions(folder)).toBeGreaterThan(800_000);

	leaveVersions(folder, 0);
	// Otherwise the next `keep` would find no versions and write the opened text behind the new
	// one.
	one.forgetOpened();
	expect([authors(one), authors(two), sizeOfVersions(folder)]).toEqual([[], [], 0]);
	one.keep('new', 'Ben');
	expect(authors(one)).toEqual(['Ben']);
});
