/**
 * The server moves the document to another one. Meanwhile people only read. The page is told the new route, and comes back
 * by that. Servers that lie behind a controller are found by such routes: a page that has lost its own asks for another.
 */

import { app, type Permission } from '../../core/app';
import { _ } from '../../core/translate';
import type { MapEvents } from '../../map/events';
import type { HandoverStage } from '../../protocol/session';
import type { Socket } from './Socket';

/** Milliseconds that the controller has to answer. */
const LONGEST_SEARCH = 5000;

const notice = _('The document is moving to another server. You can write again in a moment.');

export class Handover {
	/** The next connection is one to the new server. */
	private isRouteKnown = false;
	private permissionBefore?: Permission;
	private timer?: number;

	constructor(
		private readonly socket: Socket,
		private readonly longest: number,
	) {
		const onStatus = ({ statusType }: MapEvents['statusindicator']) => {
			if (statusType === 'reconnected' && this.isRouteKnown) this.end();
		};
		socket._map.on('statusindicator', onStatus, socket._map.signal);
	}

	follow({ state, routeToken }: HandoverStage): void {
		if (state === 'begins') this.begin();
		else if (window.migrating && routeToken) {
			this.isRouteKnown = true;
			window.routeToken = routeToken;
			this.socket.comeBackAnew();
		}
	}

	private begin(): void {
		if (window.migrating) return;
		const { _map: map } = this.socket;
		window.migrating = true;
		this.permissionBefore = map._permission;
		map.setPermission('readonly');
		map.uiManager.showSnackbar(notice, '', undefined, -1);
		// Then the new server has failed, and the controller knows who has the document.
		const onTimeout = () => {
			this.end();
			this.socket.comeBackAnew();
		};
		this.timer = app.timerRegistry.setTimeout('handover', onTimeout, this.longest);
	}

	private end(): void {
		const { _map: map } = this.socket;
		window.migrating = this.isRouteKnown = false;
		app.timerRegistry.clearTimeout(this.timer);
		map.uiManager.closeSnackbarWithLabel(notice);
		if (this.permissionBefore && map._permission !== this.permissionBefore) {
			map.setPermission(this.permissionBefore);
		}
	}

	/** Asks the controller for the way to the document, if need be. While it doesn't answer, the last one may still do. */
	async findRoute(): Promise<void> {
		const { doc } = this.socket._map.options;
		const address = window.makeHttpUrl(`/controller/routetoken?WOPISrc=${encodeURIComponent(doc)}`);
		try {
			const answer = await fetch(address, { cache: 'no-store', signal: AbortSignal.timeout(LONGEST_SEARCH) });
			if (!answer.ok) throw new Error(String(answer.status));
			window.routeToken = (await answer.text()).trim();
		} catch (error) {
			app.console.warn('Failed to get RouteToken from controller:', error);
		}
	}
}
