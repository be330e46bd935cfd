/** The servers that share the work, each with a console of its own. */

import { console } from '../../core/console';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import { type ClusterServer, clusterServers, consoleVersion } from '../../protocol/console';
import { AdminSocket } from './AdminSocket';
import { makeTabs, showPage } from './frame';
import { l10nstrings as l10n } from './labels';

/** A way to its console. An address that isn't one of the web leads nowhere. */
export function createAnchor({ serverId, podname, ingressUrl, routeToken }: ClusterServer): HTMLElement {
	// Only warns: the link is made all the same, with `serverId` as its text.
	if (!podname) {
		console.warn('podname does not exist, using serverId instead of podname on anchor tag');
	}
	// The token is encoded, so that a character such as & or # in it can't end the parameter
	// early.
	const address = `${ingressUrl}/browser/dist/admin/admin.html?RouteToken=${encodeURIComponent(routeToken)}`;
	// `canParse` comes first because `new URL` throws on what it can't read. The test looks at the
	// parsed `href`, whose scheme is in lower case and has no blanks before it, rather than at the
	// raw text. A `data:` address parses but fails the test, and the link gets no `href`.
	const isOfWeb =
		URL.canParse(address, location.href) && /^https?:/.test(new URL(address, location.href).href);
	return (
		<a
			class="list-item"
			id={`anchor${serverId}`}
			href={isOfWeb ? address : undefined}
			target="_blank"
			rel="noopener"
		>
			{podname || serverId}
		</a>
	) as HTMLElement;
}

/**
 * Shows the servers twice, as links in a panel that folds away and as tiles beside it. Both stay
 * empty until the first answer to "servers", a question that goes out again, with the token, at
 * each new connection.
 */
export function ClusterOverview(host: string, routeToken: string): void {
	const list = (<ul class="servers" />) as HTMLElement;
	const tiles = (<div id="tileAncestor" />) as HTMLElement;
	// Names `panel` and `strip` before they are declared. That works because it runs on a click,
	// when both exist. Exactly one of the two is visible, which is why `strip` starts hidden.
	const fold = (isFolded: boolean) => {
		panel.hidden = isFolded;
		strip.hidden = !isFolded;
	};
	const panel = (
		<div id="column-admin-panel">
			<button type="button" id="button-admin-panel-collapse" onClick={() => fold(true)}>
				← Pod
			</button>
			{list}
		</div>
	) as HTMLElement;
	const unfold = () => fold(false);
	const strip = (
		<div id="column-admin-panel-expand" hidden>
			<button
				type="button"
				id="button-admin-panel-expand"
				aria-label={_('Show the servers')}
				onClick={unfold}
			>
				→
			</button>
		</div>
	) as HTMLElement;
	showPage(
		'',
		l10n.strOverview,
		<h1>{l10n.strOverview}</h1>,
		<div class="cluster">
			{panel}
			{strip}
			{tiles}
		</div>,
	);
	const socket = new AdminSocket(host, [`servers ${routeToken}`]);
	socket.on(clusterServers, (servers) => {
		// Each answer is the whole list, so links and tiles are replaced together and keep the
		// same order.
		list.replaceChildren(...servers.map((server) => (<li>{createAnchor(server)}</li>) as HTMLElement));
		tiles.replaceChildren(
			...servers.map(
				({ serverId, podname }) => (<div class="tile">{podname || serverId}</div>) as HTMLElement,
			),
		);
	});
	socket.connect();
}

export function ClusterOverviewAbout(host: string): void {
	const about = (<p />) as HTMLElement;
	showPage(
		'',
		l10n.strAbout,
		<h1>{l10n.strAbout}</h1>,
		makeTabs([{ id: 'button-aboutview', label: l10n.strVersionInfo, view: 'aboutview' }]),
		<div id="aboutview" class="mtabs">
			{about}
		</div>,
	);
	// Turns the settings link, if the page has one, into the way back to the overview of the
	// servers.
	const settings = document.getElementById('a-settings-tablet') as HTMLAnchorElement | null;
	if (settings) {
		settings.href = 'adminClusterOverview.html';
		settings.textContent = l10n.strOverview;
	}
	const socket = new AdminSocket(host, ['version']);
	// The text stays empty until the server answers, and it is written again after each
	// reconnection.
	socket.on(consoleVersion, ({ server, serverBuild }) => {
		about.textContent = `${l10n.strProductName} ${server}, ${serverBuild}`;
	});
	socket.connect();
}
