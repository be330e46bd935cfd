/** What stands around each page of the console: the ways to the others. */

import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import type { Child } from '../../dom/markupTypes';
import { l10nstrings } from './labels';
import './admin.css';

const menu: [id: string, file: string, label: string][] = [
	['overwiew', 'admin.html', l10nstrings.strDashboard],
	['analytics', 'adminAnalytics.html', l10nstrings.strAnalytics],
	['audit', 'adminAudit.html', l10nstrings.strServerAudit],
	['history', 'adminHistory.html', l10nstrings.strHistory],
	['log', 'adminLog.html', l10nstrings.strLog],
	['settingsmenu', 'adminSettings.html', l10nstrings.strSettings],
];

/** `id` is that of its entry in the menu; those of a cluster have none. */
export function showPage(id: string, title: string, ...content: Child[]): void {
	document.title = `${title} - ${_('Console')}`;
	const { search } = location;
	const links = (variant: string) =>
		menu.map(([name, file, label]) => (
			<a
				id={`a-${name}-${variant}`}
				href={file + search}
				class={name === id ? 'is-active' : ''}
				aria-current={name === id ? 'page' : undefined}
			>
				{label}
			</a>
		));
	document.body.append(
		(
			<nav class="console-menu" aria-label={_('Console')}>
				{links('tablet')}
			</nav>
		) as HTMLElement,
		(
			<details class="console-menu-mobile">
				<summary>{_('Menu')}</summary>
				<nav aria-label={_('Menu')}>{links('mobile')}</nav>
			</details>
		) as HTMLElement,
		(
			<main>
				<p class="connection" role="alert">
					{_('The server does not answer.')}
				</p>
				{content}
			</main>
		) as HTMLElement,
	);
}

interface Tab {
	id: string;
	label: string;
	/** The id of its view. */
	view: string;
}

/** Each leads to its view in the same page, and the address says which shows. */
export function makeTabs(tabs: readonly Tab[]): HTMLElement {
	const items = tabs.map(
		({ id, label, view }) =>
			(
				<li>
					<a id={id} href={`#${view}`}>
						{label}
					</a>
				</li>
			) as HTMLElement,
	);
	const follow = () => {
		const isKnown = tabs.some(({ view }) => location.hash === `#${view}`);
		const shown = isKnown ? location.hash.slice(1) : tabs[0].view;
		for (const [i, { view }] of tabs.entries()) {
			items[i].className = view === shown ? 'is-active' : '';
			items[i].firstElementChild!.ariaCurrent = String(view === shown);
			document.getElementById(view)!.hidden = view !== shown;
		}
	};
	window.addEventListener('hashchange', follow);
	// Once the views are there.
	queueMicrotask(follow);
	return (<ul class="tabs">{items}</ul>) as HTMLElement;
}
