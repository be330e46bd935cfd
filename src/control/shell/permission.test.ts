import { expect, test, vi } from 'vitest';
import { addTestLayer, createTestMap } from '../../../test/testMap';
import { closeSidebarForReaders } from './permission';

test('the sidebar is away while people only read, and no later document forgets it for that', () => {
	const { map, sent } = createTestMap();
	addTestLayer(map);
	const setDocTypePref = vi.fn();
	Object.assign(map.uiManager, { setDocTypePref });
	let isOpen = true;
	const sidebar = {
		isVisible: () => isOpen,
		closeSidebar() {
			isOpen = false;
			setDocTypePref('ShowSidebar', false);
		},
	};
	map.sidebar = sidebar as unknown as typeof map.sidebar;
	closeSidebarForReaders(map);
	map.setPermission('edit');
	map.setPermission('readonly');
	// The last call must be the one with `true`, which undoes the `false` from closing.
	expect([isOpen, setDocTypePref.mock.lastCall]).toEqual([false, ['ShowSidebar', true]]);
	// Shows the sidebar again, but `isOpen` stays false, so the second round sends nothing: one
	// hide and one show in all.
	map.setPermission('edit');
	map.setPermission('readonly');
	map.setPermission('edit');
	expect(sent).toEqual(['vyx .vyx:SidebarHide', 'vyx .vyx:SidebarShow']);
});
