/**
 * The description of a ribbon as it is now. When its tabs are described anew, what the engine and others have changed
 * since stays as it was.
 */

import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { WindowAction } from '../../protocol/dialogs/windows';
import { JSDialogModelState } from '../jsdialog/component/JSDialogModelState';

export class RibbonModel extends JSDialogModelState {
	/** The ids of widgets that were described anew. */
	private readonly _updated = new Set<string>();
	/** Those that were shown, hidden, enabled or disabled. */
	private readonly _ordered = new Set<string>();

	/** The id of the selected tab's header. */
	get selectedTab(): string {
		return String(this._find('ContextContainer')?.selected ?? '');
	}
	set selectedTab(id: string) {
		const tabs = this._find('ContextContainer');
		if (tabs) tabs.selected = id;
	}

	override widgetUpdate(control: WidgetJSON): void {
		super.widgetUpdate(control);
		if (control.id) this._updated.add(control.id);
	}

	override widgetAction(action: Pick<WindowAction, 'data'>): void {
		super.widgetAction(action);
		this._ordered.add(action.data.control_id);
	}

	describeAnew(description: WidgetJSON): void {
		const known = (ids: Set<string>) =>
			[...ids].map((id) => this.getWidget(id)).filter((widget) => widget !== undefined);
		const [updated, ordered] = [known(this._updated), known(this._ordered)];
		this.fullUpdate(description);
		for (const widget of updated) super.widgetUpdate(widget);
		for (const { id, visible, enabled } of ordered) {
			const widget = this._find(id!);
			if (widget) Object.assign(widget, { visible, enabled });
		}
	}

	/** The name of the tab in whose page the widget is. */
	tabOf(id = ''): string | undefined {
		const holds = (widget: WidgetJSON): boolean => widget.id === id || Boolean(widget.children?.some(holds));
		return this._pages.find(holds)?.name as string | undefined;
	}

	/** The ids of all widgets with that command. */
	idsOf(command: string): string[] {
		const search = ({ id, command: own, children = [] }: WidgetJSON): string[] => [
			...(own === command && id ? [id] : []),
			...children.flatMap(search),
		];
		return this._pages.flatMap(search);
	}

	private get _pages(): WidgetJSON[] {
		return this._find('ContextContainer')?.children ?? [];
	}
}
