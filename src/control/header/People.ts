/** The faces of the others in the header, and the list of everybody that opens under them. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import { OpenDropdown } from '../jsdialog/dropdown/dropdowns';
import { CloseDropdown, IsDropdownOpen } from '../jsdialog/dropdown/openDropdowns';
import { part } from '../jsdialog/layout/frames';
import { htmlPopups } from '../menus/htmlPopups';
import { MenuDefinitions } from '../menus/MenuDefinitions';
import { Tooltip } from '../tooltips/Tooltip';
import { createAvatar } from './avatar';
import type { User, UserList } from './UserList';
import './people.css';

const LIST = 'userlist';
/** More are a number. */
const MOST_FACES = 3;
/** Milliseconds for which news of somebody show, and in which a page that is loaded again is back. */
const NEWS_TIME = 4000;
const RETURN_TIME = 3000;

export class People {
	private readonly _place = document.getElementById('userListSummaryBackground')!;
	private readonly _button = document.getElementById('userListSummaryButton') as HTMLButtonElement;
	private readonly _news = part('div', 'floating user-news', document.body);
	private _newsTimer?: number;
	private _rendering?: string;
	/** Open or not, it is kept up to date. */
	private readonly _list = document.createElement('div');
	/** The ids of users who have just gone, and may come back at once. */
	private readonly _gone = new Set<string>();

	constructor(
		private readonly _map: DocumentView,
		private readonly _users: UserList,
	) {
		this._list.className = 'user-list';
		this._news.role = 'status';
		this._news.hidden = true;
		this._button.ariaHasPopup = 'menu';
		// For the key tips. Browsers only know single letters.
		this._button.accessKey = 'ZU';
		this._button.addEventListener('mousedown', (event) => event.preventDefault());
		this._button.addEventListener('click', () => this.openList());
		Tooltip.attachEventListener(this._button, _map);
		htmlPopups.set('userslistpopup', () => this._list);
		_map.on('wopiprops', () => this.render(), _map.signal);
		this.render();
	}

	/** Once all that is new is known. */
	render(): void {
		this._rendering ??= app.layoutingService.appendLayoutingTask(() => {
			this._rendering = undefined;
			this._render();
		});
	}

	private _render(): void {
		const others = this._everybody.filter((user) => !this._isSelf(user));
		this._place.hidden = !others.length || this._users.hideUserList();
		const names = others.map(({ username }) => username).join(', ');
		this._button.ariaLabel = _('Also here: {0}').replace('{0}', () => names);
		this._button.dataset.vexatip = names;
		const more = others.length - MOST_FACES;
		const shown = more > 0 ? others.slice(0, MOST_FACES - 1) : others;
		this._button.replaceChildren(...shown.map((user) => this._faceOf(user)));
		if (more > 0) part('span', 'user-avatar more', this._button).dataset.initials = `+${more + 1}`;
		this._fillList();
	}

	openList(): void {
		if (IsDropdownOpen(LIST) || this._place.hidden) {
			app.console.debug('UserList: already opened');
			return;
		}
		OpenDropdown(LIST, this._button, MenuDefinitions.get('UsersListMenu')!);
	}

	/** This view's own user first. Who is here with several views is one. */
	private get _everybody(): User[] {
		const users = [...this._users.users.values()].filter(({ remoteLink }) => !remoteLink);
		const own = users.filter((user) => this._isSelf(user));
		const byId = new Map([...own, ...users].map((user) => [user.userId, user]));
		return [...byId.values()];
	}

	private _isSelf({ userId }: User): boolean {
		const own = this._users.users.get(this._map._docLayer._viewId ?? -1);
		return own?.userId === userId;
	}

	private _isFollowed({ userId }: User): boolean {
		const followed = this._users.users.get(app.getFollowedViewId());
		return app.isFollowingUser() && followed?.userId === userId;
	}

	private _faceOf(user: User): HTMLElement {
		const { viewId, username, extraInfo, color } = user;
		const face = createAvatar(undefined, viewId, username, extraInfo, color);
		face.classList.toggle('followed', this._isFollowed(user) && !this._isSelf(user));
		face.classList.toggle('away', this._map.isViewParked(viewId));
		return face;
	}

	// --- The list

	private _fillList(): void {
		const focused = this._list.contains(document.activeElement) && document.activeElement!.id;
		this._list.replaceChildren(...this._everybody.map((user) => this._entryOf(user)));
		if (focused) document.getElementById(focused)?.focus();
	}

	/** A press on somebody follows them, or ends that. */
	private _entryOf(user: User): HTMLElement {
		const isSelf = this._isSelf(user);
		const entry = document.createElement(isSelf ? 'div' : 'button');
		if (entry instanceof HTMLButtonElement) entry.type = 'button';
		entry.className = 'user-entry';
		entry.id = `user-entry-${user.viewId}`;
		entry.append(this._faceOf(user));
		part('span', 'user-name', entry).textContent = user.username;
		part('span', 'user-note', entry).textContent = this._noteOn(user);
		if (isSelf) return entry;
		entry.ariaPressed = String(this._isFollowed(user));
		entry.addEventListener('click', () => this._toggleFollowing(user));
		return entry;
	}

	private _noteOn(user: User): string {
		if (this._isSelf(user)) return _('You');
		if (this._isFollowed(user)) return _('Following');
		if (this._map.isViewParked(user.viewId)) return _('Away');
		return this._map.isViewReadOnly(user.viewId) ? _('Only reads') : '';
	}

	private _toggleFollowing(user: User): void {
		const follows = !this._isFollowed(user);
		CloseDropdown(LIST);
		this._map.focus();
		this._map._setFollowing(follows, follows ? user.viewId : -1, true);
		if (follows) this._tell(user, _('You follow {0} until you type or click'));
		this.render();
	}

	// --- News

	tellOfJoin(user: User): void {
		if (!this._gone.delete(user.userId) && !this._isSelf(user)) this._tell(user, _('{0} has joined'));
	}

	/** Once it is clear that they don't come back at once, as after loading the page again. */
	tellOfLeave(user: User): void {
		this._gone.add(user.userId);
		window.setTimeout(() => {
			// Without a connection nobody knows who is there.
			if (!app.socket.connected() || !this._gone.delete(user.userId)) return;
			this._tell(user, _('{0} has left'));
		}, RETURN_TIME);
	}

	private _tell(user: User, news: string): void {
		if (this._users.hideUserList()) return;
		const { viewId, username, extraInfo, color } = user;
		const face = createAvatar(undefined, viewId, username, extraInfo, color);
		this._news.replaceChildren(
			face,
			news.replace('{0}', () => username),
		);
		this._news.hidden = false;
		window.clearTimeout(this._newsTimer);
		this._newsTimer = window.setTimeout(() => {
			this._news.hidden = true;
		}, NEWS_TIME);
	}
}
