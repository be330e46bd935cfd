/** The page of the backstage: its tabs at the left, beside them the view that is chosen, and dialogs over both. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import type { DocumentView } from '../../map/DocumentView';
import { readAccountPresets } from './accounts/accountPresets';
import type { BackstageView } from './BackstageView';
import './backstage.css';
import { inlineIcon } from './icons';
import { keepPlace } from './keepPlace';
import { type Overlay, publishBuilders, snackbar } from './shared';
import { type BackstageTab, tabsFor } from './tabs';
import { backstageViews } from './views';

export { loadIcons } from './icons';

/** Milliseconds. */
const SNACKBAR_TIME = 6000;

/** The bars, the document, and the windows in which people work beside it. */
const page = 'body > :is(header, main, footer, #spreadsheet-toolbar), .jsdialog-window, .painted-window';

interface HeaderProps {
	isStarterMode: boolean;
	closeButtonEnabled: boolean;
	onClose: () => void;
}

interface SidebarProps {
	isStarterMode: boolean;
	tabs: readonly BackstageTab[];
	onTabClick: (tab: BackstageTab) => void;
	onBackClick: () => void;
	/**
	 * Is given the button of the tab "save" when that is built.
	 */
	saveTabRef?: (element: HTMLElement) => void;
}

/**
 * Holds the page of the backstage, which is built once and then shown and hidden. open covers the
 * document and builds the tabs anew, showView chooses a view, and refresh draws it; close ends the
 * dialogs and uncovers the document. Tabs, buttons and Escape go through the controller to hide
 * the backstage and don't call close themselves. Dialogs lie as direct children in the container,
 * and their order there is the order in which they are stacked.
 */
export class BackstageShell {
	readonly container: HTMLElement;
	private readonly props: Omit<SidebarProps, 'tabs'>;
	/**
	 * Set by the ref while the constructor builds the page, so it is there before any view is
	 * drawn.
	 */
	private contentArea!: HTMLElement;
	/**
	 * A key of backstageViews; showView sees to that.
	 */
	private view = 'home';
	/** What is out of reach while the backstage covers it. */
	private covered: Element[] = [];
	private snackbarTimer?: number;

	constructor(
		readonly map: DocumentView,
		readonly controller: BackstageView,
	) {
		const hide = () => controller.hide();
		// Kept, because open builds a new sidebar with the same callbacks.
		this.props = {
			isStarterMode: controller.isStarterMode,
			onBackClick: hide,
			onTabClick: (tab) => this.choose(tab),
		};
		// The tabs stay empty until open fills them, and the page begins hidden.
		this.container = shell({
			...this.props,
			tabs: [],
			closeButtonEnabled: true,
			onClose: hide,
			contentAreaRef: (element) => {
				this.contentArea = element;
			},
		});
		this.container.addEventListener('keydown', (event) => this.onKeyDown(event));
		const onStrayKey = (event: KeyboardEvent) => this.onStrayKey(event);
		// Listens at the document, since a key pressed while the body has the focus never passes
		// through the container. Capturing brings it here before the handlers further down. The
		// signal of the map ends the listening.
		document.addEventListener('keydown', onStrayKey, { capture: true, signal: map.signal });
		document.body.append(this.container);
	}

	// --- Open and closed

	open(view = 'home'): void {
		// When the backstage is already open, the page is covered and the tabs stand; just the
		// view changes then.
		if (this.container.classList.contains('hidden')) {
			// Whether people may save or export can have changed.
			const tabs = sidebar({ ...this.props, tabs: tabsFor(this.map) });
			this.container.querySelector('.backstage-sidebar')!.replaceWith(tabs);
			// Must come before showView, as refresh draws nothing while the container is hidden.
			this.coverPage();
			// The view doesn't wait for the presets. It is drawn at once, and again if there turn
			// out to be some; if the backstage has closed by then, refresh does nothing.
			void readAccountPresets().then((hasSome) => hasSome && this.refresh());
		}
		this.showView(view);
		this.activeItem?.focus();
	}

	/** Windows and notices that come later still open above. */
	private coverPage(): void {
		this.container.classList.remove('hidden');
		// The elements are remembered, so that close frees the same ones, whatever the selector
		// would find by then.
		this.covered = [...document.querySelectorAll(page)];
		for (const element of this.covered) (element as HTMLElement).inert = true;
		document.getElementById('document-container')!.hidden = true;
	}

	close(): void {
		// The getter gives a new array, so dialogs can remove themselves during the loop. They end
		// as they would by Escape, through their own onDismiss.
		for (const dialog of this.dialogs) dialog.onDismiss();
		this.container.classList.add('hidden');
		for (const element of this.covered) (element as HTMLElement).inert = false;
		document.getElementById('document-container')!.hidden = false;
	}

	// --- The views

	private choose({ id, run }: BackstageTab): void {
		// A tab without an action stands for the view that has its id.
		if (!run) {
			this.showView(id);
			return;
		}
		// What it opens belongs to the document.
		this.controller.hide();
		run();
	}

	showView(view: string): void {
		// A view that doesn't exist falls back to home, so that refresh can rely on finding a
		// builder.
		this.view = backstageViews.has(view) ? view : 'home';
		for (const item of this.getSidebarNavItems()) {
			// The ids come from sidebarItem: the view "info" belongs to the item backstage-info.
			const isActive = item.id === `backstage-${this.view}`;
			item.classList.toggle('active', isActive);
			item.ariaCurrent = isActive ? 'page' : null;
		}
		// The element with the focus is about to be replaced by another view, so the focus moves
		// to the tab. The active class has to be set by now, as activeItem looks for it.
		if (this.contentArea.contains(document.activeElement)) this.activeItem?.focus();
		// Before refresh, because keepPlace restores the scroll position that it finds.
		this.contentArea.scrollTop = 0;
		this.refresh();
	}

	/** Builds the view anew, as what it stands on has changed. Whoever types or scrolls in it goes on. */
	refresh(): void {
		// What comes now shows with the next opening.
		if (this.container.classList.contains('hidden')) return;
		// The new view is complete before the old one is taken out, so a builder that throws
		// leaves the old one standing.
		const content = backstageViews.get(this.view)!(this);
		keepPlace(this.contentArea, () => this.contentArea.replaceChildren(content));
	}

	getSidebarNavItems(): HTMLElement[] {
		// In the order of the page, which the arrow keys follow. Separators share the class but
		// can't be chosen.
		return [...this.container.querySelectorAll<HTMLElement>('.backstage-sidebar-item:not(.separator)')];
	}

	private get activeItem(): HTMLElement | undefined {
		return this.getSidebarNavItems().find((item) => item.classList.contains('active'));
	}

	/** Says that something has been done. */
	showSnackbar(text: string): void {
		this.container.querySelector('.backstage-snackbar')?.remove();
		const element = snackbar(text);
		this.container.append(element);
		// The timer of the former notice is of no use once that notice is gone. Each new one gets
		// its full 6000 milliseconds.
		app.timerRegistry.clearTimeout(this.snackbarTimer);
		this.snackbarTimer = app.timerRegistry.setTimeout(
			'backstagesnackbar',
			() => element.remove(),
			SNACKBAR_TIME,
		);
	}

	// --- Dialogs

	/** The one on top comes last. */
	private get dialogs(): Overlay[] {
		return [...this.container.querySelectorAll<Overlay>(':scope > .backstage-modal-overlay')];
	}

	/**
	 * Shows a dialog, which `factory` makes and gives the way to end it. The focus is then again where it was, or at the tab
	 * that is open.
	 */
	mountDialog(factory: (close: () => void) => Overlay): void {
		// Read before the dialog takes the focus, as close needs to know where it was.
		const before = document.activeElement;
		const close = () => {
			overlay.remove();
			// Before the focus is moved: what is still inert couldn't take it.
			this.leaveToTopDialog();
			const places = [before, this.activeItem, this.getSidebarNavItems()[0], this.container];
			// Tries one place after the other until one really has the focus. The first may have
			// been replaced by a refresh meanwhile, and a view without a tab has no active item.
			places.find((place) => {
				if (place !== document.body) (place as HTMLElement | undefined)?.focus();
				return place === document.activeElement;
			});
		};
		// The factory must keep close for later. Calling it at once would throw, as overlay has no
		// value until the factory returns.
		const overlay = factory(close);
		this.container.append(overlay);
		this.leaveToTopDialog();
		overlay.querySelector<HTMLElement>('input, button')?.focus();
	}

	private leaveToTopDialog(): void {
		const top = this.dialogs.at(-1);
		for (const part of this.container.children) {
			// With dialogs open, just the top one can be used, and those below wait with the rest
			// of the page. With none, everything is free again. Notices stay reachable for screen
			// readers, hence the exception for the role status.
			(part as HTMLElement).inert = top !== undefined && part !== top && part.role !== 'status';
		}
	}

	// --- Keys

	/** Windows that have closed above leave the focus to the document, which can't take it now. */
	private onStrayKey(event: KeyboardEvent): void {
		// Keys with another target go their usual way, so none is handled twice.
		if (event.target !== document.body || !this.controller.isOpen()) return;
		// From here on the keys reach the container by themselves; this one is passed on by hand.
		this.container.focus();
		this.onKeyDown(event);
	}

	private onKeyDown(event: KeyboardEvent): void {
		const { key } = event;
		// If something inside has already used Escape, as a prevented default shows, it doesn't
		// close anything here as well.
		if (key === 'Escape' && !event.defaultPrevented) {
			event.preventDefault();
			// Nor is it for the document, if that is back now.
			event.stopPropagation();
			// One Escape ends one layer: first the dialogs from the top down, then the backstage.
			const top = this.dialogs.at(-1);
			if (top) top.onDismiss();
			else this.controller.hide();
		} else if (key === 'ArrowDown' || key === 'ArrowUp') {
			const items = this.getSidebarNavItems();
			const at = items.indexOf(document.activeElement as HTMLElement);
			// Outside the tabs the arrows keep their usual meaning, such as scrolling or moving in
			// a field.
			if (at < 0) return;
			event.preventDefault();
			// Goes round at both ends. With 5 items, down from the last gives 5 % 5 = 0, the
			// first; up from the first gives -1, which at() counts from the end.
			items.at((at + (key === 'ArrowDown' ? 1 : -1)) % items.length)!.focus();
		}
	}
}

export function shell(
	props: HeaderProps & SidebarProps & { contentAreaRef: (element: HTMLElement) => void },
): HTMLElement {
	// The tabindex of -1 lets scripts focus the page itself, which is the last resort when no tab
	// can take the focus.
	return (
		<div
			id="backstage-view"
			class={`backstage-view hidden${props.isStarterMode ? ' is-starter-mode' : ''}`}
			tabindex={-1}
		>
			{header(props)}
			<div class="backstage-main-wrapper">
				{sidebar(props)}
				<main class="backstage-content" ref={props.contentAreaRef} />
			</div>
		</div>
	);
}

export function header({ isStarterMode, closeButtonEnabled, onClose }: HeaderProps): HTMLElement {
	// The button shows just an icon, so the label names it. In starter mode it is left out, even
	// when closeButtonEnabled is set.
	const label = _('Close backstage');
	return (
		<header class="backstage-header">
			<span class="backstage-header-title">Orvane Zidevo</span>
			{!isStarterMode && closeButtonEnabled && (
				<button
					type="button"
					class="backstage-header-close"
					aria-label={label}
					title={label}
					onClick={onClose}
				>
					<span class="backstage-header-close-icon" aria-hidden="true">
						{inlineIcon('lc_closedocument.svg')}
					</span>
				</button>
			)}
		</header>
	);
}

/**
 * A tab is left out just when visible is false; one that doesn't say counts as visible.
 */
export function sidebar({ isStarterMode, tabs, ...props }: SidebarProps): HTMLElement {
	const label = _('Back to document');
	return (
		<nav class="backstage-sidebar" aria-label={_('File')}>
			{!isStarterMode && (
				<button
					type="button"
					class="backstage-sidebar-back"
					aria-label={label}
					title={label}
					onClick={props.onBackClick}
				>
					<span class="backstage-sidebar-back-icon" aria-hidden="true">
						{inlineIcon('lc_back.svg')}
					</span>
				</button>
			)}
			<div class="backstage-sidebar-tabs">
				{tabs.filter(({ visible }) => visible !== false).map((tab) => sidebarItem(tab, props))}
			</div>
			{websiteLink()}
		</nav>
	);
}

function sidebarItem(
	tab: BackstageTab,
	{ onTabClick, saveTabRef }: Pick<SidebarProps, 'onTabClick' | 'saveTabRef'>,
): HTMLElement {
	const { id, label, icon, type } = tab;
	// Returns early, so a separator gets no handler and can't take the focus.
	if (type === 'separator') return <hr class="backstage-sidebar-item separator" id={`backstage-${id}`} />;
	return (
		<button
			type="button"
			class="backstage-sidebar-item"
			id={`backstage-${id}`}
			ref={id === 'save' && saveTabRef}
			onClick={() => onTabClick(tab)}
		>
			{icon && (
				<span class="backstage-sidebar-icon" aria-hidden="true">
					{inlineIcon(icon)}
				</span>
			)}
			<span>{label}</span>
		</button>
	);
}

function websiteLink(): HTMLElement | false {
	const { brandWebsiteURL: address } = window;
	// Checked before the URL is made, as the constructor throws on a text that is no address.
	// Without a link, false leaves the place in the sidebar empty.
	if (!window.mode.isOVDesktop() || !URL.canParse(address)) return false;
	const { host } = new URL(address);
	const open = (event: Event) => {
		// The handler opens the address itself, so the link must not do it a second time.
		event.preventDefault();
		window.open(address, '_blank', 'noopener');
	};
	// Some valid addresses, such as those for mail, have no host, and there would be no text to
	// show.
	return (
		host !== '' && (
			<a class="backstage-sidebar-link" href={address} target="_blank" rel="noopener" onClick={open}>
				{host.replace(/^www\./, '')}
				<span class="backstage-sidebar-link-icon" aria-hidden="true">
					{inlineIcon('lc_openoutside.svg')}
				</span>
				<span class="visuallyhidden"> {_('(opens in new tab)')}</span>
			</a>
		)
	);
}

// Pages get these functions to call. Putting others in their place there doesn't change the shell,
// which uses its own.
publishBuilders({ shell, header, sidebar, inlineIcon });
