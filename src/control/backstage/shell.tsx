/** The page of the backstage: its tabs at the left, beside them the view that is chosen, and dialogs over both. */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import type { DocumentView } from '../../map/DocumentView';
import type { BackstageView } from './BackstageView';
import type { Overlay } from './shared';

/** What stands in the sidebar. */
export interface BackstageTab {
	/** Of the view that it opens; what has none is an action. */
	id: string;
	label: string;
	icon?: string;
	type?: 'separator';
	visible?: boolean;
}

/** Builds what a tab shows, anew each time it is opened. */
type View = (shell: BackstageShell) => HTMLElement | DocumentFragment;

/** By the ids of their tabs. Each comes from a module of its own. */
export const backstageViews = new Map<string, View>();

export class BackstageShell {
	readonly container: HTMLElement;
	private readonly contentArea = (<div class="backstage-content" />) as HTMLElement;
	private view = 'home';

	constructor(
		readonly map: DocumentView,
		readonly controller: BackstageView,
	) {
		this.container = (
			<div id="backstage-view" class="backstage-view hidden" tabindex={-1}>
				<div class="backstage-main-wrapper">
					<nav class="backstage-sidebar" aria-label={_('File')} />
					{this.contentArea}
				</div>
			</div>
		) as HTMLElement;
		document.body.append(this.container);
	}

	open(view = 'home'): void {
		this.container.classList.remove('hidden');
		this.showView(view);
	}

	close(): void {
		this.container.classList.add('hidden');
	}

	showView(view: string): void {
		this.view = view;
		this.refresh();
	}

	/** What the view stands on has changed. */
	refresh(): void {
		const content = backstageViews.get(this.view)?.(this);
		this.contentArea.replaceChildren(...(content ? [content] : []));
	}

	getSidebarNavItems(): HTMLElement[] {
		return [...this.container.querySelectorAll<HTMLElement>('.backstage-sidebar-item:not(.separator)')];
	}

	/**
	 * Shows a dialog, which `factory` makes and gives the way to end it. The focus is then again where it was, or at the tab
	 * that is open.
	 */
	mountDialog(factory: (close: () => void) => Overlay): void {
		const before = document.activeElement;
		const close = () => {
			overlay.remove();
			const items = this.getSidebarNavItems();
			const active = items.find((item) => item.classList.contains('active'));
			const places = [before, active, items[0], this.container] as (HTMLElement | undefined)[];
			places.find((place) => {
				if (place !== document.body) place?.focus();
				return place === document.activeElement;
			});
		};
		const overlay = factory(close);
		this.container.append(overlay);
	}
}
