/** One of the two lists in the navigation column: the headings of the text, and what a search has found. */

import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import { WindowId } from '../../protocol/dialogs/windows';
import type { JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import { SidebarBase } from './SidebarBase';

const windows = { navigator: WindowId.Navigator, quickfind: WindowId.QuickFind };

export class ListPane extends SidebarBase {
	/** The engine has it open. */
	isOpen = false;

	constructor(
		map: DocumentView,
		type: keyof typeof windows,
		private readonly onChange: () => void,
	) {
		super(map, type, windows[type]);
		map.on(type, this.take, this, map.signal);
	}

	private take({ data }: MapEvents['navigator']): void {
		this.isOpen = !data.action;
		if (!data.action) {
			markNavigatorTreeView(data.children);
			this.buildContent(data.id, data.children ?? []);
		}
		this.onChange();
	}

	/** Who goes to a heading wants to write there. Places that were found are gone through one after the other. */
	protected override callback(...event: Parameters<JSDialogCallback>): unknown {
		const isUsed = super.callback(...event);
		if (this.type === 'navigator' && event[1] === 'activate') this.map.focus();
		return isUsed;
	}

	show(isShown: boolean): void {
		if (isShown !== this.isVisible()) this.showSidebarImpl(isShown, false);
	}

	/** What people do in the column's own field and buttons. */
	tell(type: string, event: string, id: string, value?: string): void {
		this.builder._defaultCallbackHandler(type, event, { id }, value, this.builder);
	}
}

/** Its rows stay where they are. False when there is none. */
function markNavigatorTreeView(widgets: WidgetJSON[] = []): boolean {
	return widgets.some((widget) => {
		if (widget.type !== 'treelistbox') return markNavigatorTreeView(widget.children);
		widget.draggable = false;
		return true;
	});
}
