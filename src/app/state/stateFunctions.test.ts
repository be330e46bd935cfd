/*
 * Checks the functions on `app` that decide whom the view follows, what the user may do and what
 * is on screen. The state is set up anew before each test, with a layout that shows one rectangle
 * and with 3 as the own view id. The caret checks change the state step by step, so their order
 * matters.
 */
import { beforeEach, expect, test } from 'vitest';
import { app } from '../../core/app';
import { SimpleRectangle } from '../../geometry/SimpleRectangle';
import { initDocumentState } from './documentState';

const viewedRectangle = new SimpleRectangle(0, 0, 10000, 5000);

beforeEach(() => {
	initDocumentState();
	const activeLayout = { areasInSight: () => [viewedRectangle] };
	app.activeDocument = { activeLayout } as unknown as typeof app.activeDocument;
	app.map = { _docLayer: { _viewId: 3 } } as typeof app.map;
	app.setCursorVisibility(true);
});

/** Puts the caret at a height and scrolls, as far as following is concerned. */
function scrollWithCaretAt(y: number) {
	// The caret's lower right corner decides: from 6000 it reaches 6300, beyond the edge at 5000;
	// from 1000 it reaches 1300, in sight.
	app.file.textCursor.rectangle = new SimpleRectangle(100, y, 0, 300);
	app.updateFollowingUsers();
	return app.following;
}

test('a view follows its own caret as long as that is in sight, and others whatever happens', () => {
	app.setFollowingUser(3);
	expect(scrollWithCaretAt(6000)).toEqual({ mode: 'none', viewId: -1 });
	// Following is off by now, and a caret out of sight doesn't switch it on again.
	expect(scrollWithCaretAt(6000)).toEqual({ mode: 'none', viewId: -1 });
	expect(scrollWithCaretAt(1000)).toEqual({ mode: 'user', viewId: 3 });
	app.setFollowingUser(5);
	expect(scrollWithCaretAt(6000)).toEqual({ mode: 'user', viewId: 5 });
	app.setFollowingEditor();
	expect(scrollWithCaretAt(1000)).toEqual({ mode: 'user', viewId: 3 });
});

test('the permission sets the rights, but "view" leaves them as they are', () => {
	app.setPermission('readonly');
	expect([app.isReadOnly(), app.isCommentEditingAllowed(), app.isRedlineManagementAllowed()]).toEqual([
		true,
		false,
		false,
	]);
	app.setPermission('edit');
	app.setPermission('view');
	expect([app.getPermission(), app.isReadOnly(), app.isCommentEditingAllowed()]).toEqual([
		'view',
		false,
		true,
	]);
});

test('the edge of the displayed area is visible, what begins there is not', () => {
	expect(app.isPointVisibleInTheDisplayedArea([10000, 5000])).toBe(true);
	expect(app.isRectangleVisibleInTheDisplayedArea([10000, 0, 100, 100])).toBe(false);
	// The caller gets clones, so writing to one leaves the layout's rectangle alone.
	app.getViewRectangles()[0].x1 = 5;
	expect(viewedRectangle.x1).toBe(0);
});
