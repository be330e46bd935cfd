/*
 * Checks how a map keeps its list of views and whom it follows. Each test builds a map with
 * `createTestMap`, calls the view methods on it and reads back the messages for the host, the
 * layer's calls or the map's own records. The following state sits in the shared `app`, so the
 * steps of the last test build on each other and must stay in order.
 */
import { expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { app } from '../../core/app';
import type { ViewInfo } from '../../protocol/session';

function view(id: number, username: string, members: Partial<ViewInfo> = {}): ViewInfo {
	return { id, userid: `u${id}`, username, userextrainfo: {}, color: 0x1162ee, readonly: '0', ...members };
}

// The listener pushes its own entry between the two host messages, so the final list proves the
// order. The host gets `readonly` as the raw '1', the listener as true.
test('the host hears of a view before everybody else', () => {
	const { map, hostMessages } = createTestMap();
	map.on('addview', ({ viewId, readonly }) => {
		expect(hostMessages.at(-1)?.args).toMatchObject({ ViewId: 2, Color: '#1162ee', ReadOnly: '1' });
		hostMessages.push({ msgId: `${viewId} ${readonly}` });
	});
	map.addView(view(2, 'Ann', { readonly: '1' }));
	map.removeView(2);
	expect(hostMessages.map(({ msgId }) => msgId)).toEqual(['View_Added', '2 true', 'View_Removed']);
	expect(map.hasInfoForView(2)).toBe(false);
});

// View 3 has no picture, so adding it leaves the entry of view 2 in place. Removing view 2 falls
// back to view 1, and removing that one deletes the entry, though Ann is still here as view 3.
test("a user's avatar stays until the last view with one is gone", () => {
	const { map } = createTestMap();
	const avatar = (url: string) => ({ userextrainfo: { avatar: url } });
	map.addView(view(1, 'Ann', avatar('a')));
	map.addView(view(2, 'Ann', avatar('b')));
	map.addView(view(3, 'Ann'));
	const shown = () => map._viewInfoByUserName.get('Ann')?.userextrainfo.avatar;
	map.removeView(2);
	expect(shown()).toBe('a');
	map.removeView(1);
	expect(shown()).toBeUndefined();
	expect(map.getViewId('Ann')).toBe(3);
	expect([map.getViewId('Bob'), map.getViewName(9)]).toEqual([-1, undefined]);
});

test('comments show who has come, with their picture', () => {
	const { map } = createTestMap();
	const updateAvatars = vi.fn();
	addTestLayer(map, { _commentSection: () => ({ updateAvatars }) });
	map.addView(view(1, 'Ann', { userextrainfo: { avatar: 'new' } }));
	expect(updateAvatars).toHaveBeenCalledOnce();
});

test('following: a user, the editor, nobody', () => {
	const { map, hostMessages } = createTestMap();
	const jumps: number[] = [];
	const layer = { _editorId: -1, _viewId: 1, goToViewCursor: (id: number) => jumps.push(id) };
	addTestLayer(map, layer);
	map.addView(view(5, 'Link', { remotelink: 'true' }));
	// Drops the View_Added message, so that `after` pops nothing but what `_setFollowing` has
	// posted.
	hostMessages.length = 0;
	const after = () => [app.following.mode, app.following.viewId, hostMessages.pop()?.args];
	const told = (FollowedViewId: number, IsFollowUser: boolean, IsFollowEditor: boolean) => ({
		FollowedViewId,
		IsFollowUser,
		IsFollowEditor,
	});

	map._setFollowing(true, 2, true);
	expect(after()).toEqual(['user', 2, told(2, true, false)]);
	// A remote link can't be followed: the call returns before it jumps, changes the state or
	// posts, hence the undefined.
	map._setFollowing(true, 5, true);
	expect(after()).toEqual(['user', 2, undefined]);
	// Nobody has edited yet.
	map._setFollowing();
	expect(after()).toEqual(['user', 2, told(2, false, true)]);
	map._docLayer._editorId = 3;
	map._setFollowing(true, -1, true);
	expect(after()).toEqual(['editor', 3, told(3, false, true)]);
	// With `following` false the view id is ignored, so the remote link 5 doesn't stop it.
	map._setFollowing(false, 5, true);
	expect(after()).toEqual(['none', -1, told(-1, false, false)]);
	expect(jumps).toEqual([2, 3]);
});
