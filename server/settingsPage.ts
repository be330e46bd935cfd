/**
 * The settings page: what it shows of a user, and what the user changes there. It knows the user by the address
 * of the settings, which the editor's page has got from here.
 */

import { readBrowserSettings } from '../src/protocol/settings';
import type { UserSettings } from './UserSettings';

export function settingsAddress(server: string, user = ''): string {
	return `${server}/wopi/settings/${encodeURIComponent(user)}`;
}

function userOf(form: URLSearchParams): string {
	return decodeURIComponent(/[^/]*$/.exec(form.get('wopi_setting_base_url') ?? '')![0]);
}

/** What stands for the placeholders of the page. */
export function settingsPageValues(form: URLSearchParams, settings: UserSettings) {
	const { smartZoom, defaultZoom } = settings.of(userOf(form));
	return {
		UI_THEME: form.get('ui_theme'),
		ACCESS_TOKEN: form.get('access_token'),
		WOPI_SETTING_BASE_URL: form.get('wopi_setting_base_url'),
		SCROLL_TARGET: form.get('scroll_target'),
		SMART_ZOOM: smartZoom,
		DEFAULT_ZOOM: defaultZoom,
	};
}

export function storeSettings(form: URLSearchParams, settings: UserSettings): void {
	settings.update(userOf(form), readBrowserSettings(form.get('browser_settings') ?? ''));
}
