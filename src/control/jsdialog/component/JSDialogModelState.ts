/**
 * How the server last described a window: its first description, with every update and order since. A panel that is
 * built again looks as it should at once.
 */

import type { IconViewJSON } from '../../../protocol/dialogs/iconViews';
import type { WidgetAction, WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { WindowAction, WindowUpdate } from '../../../protocol/dialogs/windows';

export class JSDialogModelState {
	private _description: WidgetJSON | null = null;

	constructor(readonly name: string) {}

	fullUpdate(description: WidgetJSON): void {
		this._description = structuredClone(description);
	}

	/** Null before there was a description. */
	getSnapshot(): WidgetJSON | null {
		return this._description && structuredClone(this._description);
	}

	applyUpdate({ control }: Pick<WindowUpdate, 'control'>): void {
		this.widgetUpdate(control);
	}

	widgetUpdate(control: WidgetJSON): void {
		const siblings = this._siblingsOf(control.id);
		const at = siblings?.findIndex(({ id }) => id === control.id);
		if (siblings && at !== undefined) siblings[at] = structuredClone(control);
	}

	widgetAction({ data }: Pick<WindowAction, 'data'>): void {
		const widget = this._find(data.control_id);
		const change = changes[data.action_type];
		if (widget && change) Object.assign(widget, change);
		if (widget?.type === 'iconview' && data.action_type === 'select') {
			selectEntry(widget as IconViewJSON, Number(data.position ?? data.data?.position));
		}
	}

	/** The description of one widget as it is now. */
	getWidget(id: string): WidgetJSON | undefined {
		const widget = this._find(id);
		return widget && structuredClone(widget);
	}

	protected _find(id: string): WidgetJSON | undefined {
		return this._siblingsOf(id)?.find((widget) => widget.id === id);
	}

	/** The list in which the widget stands. */
	private _siblingsOf(id?: string): WidgetJSON[] | undefined {
		const search = (list?: WidgetJSON[]): WidgetJSON[] | undefined => {
			if (list?.some((widget) => widget.id === id)) return list;
			for (const { children } of list ?? []) {
				const found = search(children);
				if (found) return found;
			}
			return undefined;
		};
		return id && this._description ? search(this._description.children) : undefined;
	}
}

const changes: Partial<Record<WidgetAction['action_type'], Partial<WidgetJSON>>> = {
	show: { visible: true },
	hide: { visible: false },
	enable: { enabled: true },
	disable: { enabled: false },
};

function selectEntry({ entries = [] }: IconViewJSON, position: number): void {
	entries.forEach((entry, at) => {
		entry.selected = at === position;
	});
}
