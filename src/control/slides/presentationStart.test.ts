/*
 * Checks which show action `startPresentation` dispatches for page parameters and host properties,
 * and that later events don't start it again.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import type { ViewInfo } from '../../protocol/session';
import { startPresentation } from './presentationStart';

afterEach(() => {
	vi.restoreAllMocks();
});

test.each([
	[{ startPresentation: '1', presentationLeaderId: 'ada' }, {}, ['presentation']],
	[{ presentationLeaderId: 'ada' }, {}, ['followmepresentation']],
	[{ presentationLeaderId: 'ada' }, { PresentationLeader: 'ben' }, ['followpresentation']],
	[{}, {}, ['followpresentation']],
])('a page with %o and the host properties %o starts %o', (parameters, properties, started) => {
	const { map } = createTestMap();
	addTestLayer(map, { _viewId: 1 });
	vi.spyOn(window.vexaParams, 'get').mockImplementation(
		(name) => (parameters as Record<string, string>)[name] ?? '',
	);
	const dispatched: string[] = [];
	app.dispatcher = { dispatchKey: (action: string) => dispatched.push(action) } as never;
	// In the third row the host's "ben" overrides "ada" from the address, so this user follows
	// instead of leading.
	Object.assign(map.wopi, properties);
	startPresentation(map);

	// This view isn't in the list yet, so the cases with a leader must keep waiting.
	map.fire('updateviewslist');
	map._viewInfo.set(1, { id: 1, userid: 'ada' } as ViewInfo);
	// The second round would dispatch twice if a listener outlived its first success.
	for (let i = 0; i < 2; i++) {
		map.fire('updateviewslist');
		map.fire('slideshowfollowon', {});
	}
	expect(dispatched).toEqual(started);
});
