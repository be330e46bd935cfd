import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { readVersionSettings } from '../../src/protocol/versionSettings';
import { Versions } from './Versions';

test('as many versions are kept as somebody wants, and none where they want none', () => {
	const file = join(mkdtempSync(join(tmpdir(), 'vexa-versions-')), 'a.versions');
	const versions = new Versions(file, { dateTime: new Date(0).toISOString(), author: '', content: 'opened' });
	const kept = () => versions.describe().map(({ id }) => versions.find(id)!.content);
	versions.keep('a', 'Ada', readVersionSettings({ isKept: false }));
	versions.keep('b'.repeat(1_000_001), 'Ada', readVersionSettings({ megabytes: 1 }));
	expect(kept()).toEqual([]);
	versions.keep('c', 'Ada', readVersionSettings({ minutes: 5 }));
	versions.keep('d', 'Ada', readVersionSettings({ minutes: 5 }));
	expect(kept()).toEqual(['c', 'opened']);
	versions.keep('e', 'Ada', readVersionSettings({ most: 2, minutes: -1 }));
	expect(kept()).toEqual(['e', 'c']);
});
