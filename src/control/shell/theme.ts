/**
 * Light and dark: the theme of the page, and the ground of the document in it, which can be the other one. The
 * engine paints the document for both, so it hears of each change; the load request tells it how to begin.
 */

import { app } from '../../core/app';
import { themeColor } from '../../dom/themeColor';
import { vyx } from '../../protocol/input';
import type { UIManager } from './UIManager';

const nameOf = (dark: boolean) => (dark ? 'dark' : 'light');

/** Each theme of the page remembers the ground that people chose in it. */
const groundKey = () => `darkBackgroundForTheme.${nameOf(isThemeDark())}`;
const isThemeDark = () => window.prefs.getBoolean('darkTheme');

export const theme = {
	/** Until the user or the host chooses one, the theme is that of the system, and changes with it. */
	_followThemeChoices(this: UIManager): void {
		const { signal } = this;
		this.initDarkModeFromSettings();
		window.addEventListener('browsersettingchanged', () => this.initDarkModeFromSettings(), { signal });
		app.map.on('docloaded', ({ status }) => status && this.pushThemeToCore(), signal);
		if (window.mode.isOVDesktop()) {
			// All its windows are one user's.
			const onStorage = ({ key }: StorageEvent) => {
				if (key !== 'darkTheme') return;
				delete window.prefs._localStorageCache.darkTheme;
				this.initDarkModeFromSettings();
			};
			window.addEventListener('storage', onStorage, { signal });
		} else if (!window.ThisIsAnApp) {
			const onSystemChange = () => this.followSystemDarkMode();
			matchMedia('(prefers-color-scheme: dark)').addEventListener('change', onSystemChange, { signal });
		}
	},

	/** The theme that the user or the host has chosen, else the system's. */
	initDarkModeFromSettings(this: UIManager): void {
		if (this.reconcileIntegratorThemeOverride()) return;
		window.prefs.seedDarkModeDefault();
		this._showTheme();
		if (app.map._docLoaded) this.pushThemeToCore();
	},

	followSystemDarkMode(this: UIManager): void {
		if (!window.prefs.hasExplicitDarkModePref()) this.applyDarkMode(window.prefs.prefersDarkOS(), false);
	},

	/**
	 * A host may want its theme whatever the user has chosen. The engine begins with what is stored for the user, so
	 * the host's is stored, once. True when that was needed.
	 */
	reconcileIntegratorThemeOverride(this: UIManager): boolean {
		const wanted = window.prefs._getUIDefault('darkTheme');
		const stored = window.prefs._userBrowserSetting.darkTheme;
		const isForced = window.savedUIState === false && !this.integratorThemeReconciled;
		if (!isForced || !wanted || !stored || stored === wanted) return false;
		this.integratorThemeReconciled = true;
		this.applyDarkMode(wanted === 'true', true);
		return true;
	},

	/** Without `persist` only this window changes. */
	applyDarkMode(this: UIManager, dark: boolean, persist: boolean): void {
		if (persist) window.prefs.set('darkTheme', dark);
		else window.prefs._localStorageCache.darkTheme = String(dark);
		if (persist && window.mode.isOVDesktop()) window.postMobileMessage?.(`SETDARKMODE ${dark}`);
		this._showTheme();
		if (app.map._docLoaded) this.pushThemeToCore(true);
	},

	toggleDarkMode(this: UIManager): void {
		this.applyDarkMode(!isThemeDark(), true);
	},

	/** The document's ground changes places with that of the page, or back. */
	toggleInvert(this: UIManager): void {
		window.prefs.set(groundKey(), !this.isBackgroundDark());
		this._showTheme();
		if (app.map._docLoaded) this.pushThemeToCore();
	},

	/** The document is light on dark. */
	isBackgroundDark(): boolean {
		return window.prefs.getBoolean(groundKey(), isThemeDark());
	},

	/** The page takes on the theme and the ground that hold now. */
	_showTheme(this: UIManager): void {
		const [dark, darkGround] = [isThemeDark(), this.isBackgroundDark()];
		const { dataset } = document.documentElement;
		if (dataset.theme === nameOf(dark) && dataset.bgTheme === nameOf(darkGround)) return;
		dataset.theme = nameOf(dark);
		dataset.bgTheme = nameOf(darkGround);
		this.reportToggleState('toggledarktheme', dark);
		this.reportToggleState('invertbackground', !darkGround);
		this._colorCanvas();
		if (window.ThisIsTheiOSApp) window.postMobileMessage?.(`SETDARKMODE ${dark}`);
		app.map.fire('darkmodechanged');
		app.map.fire('themechanged');
	},

	/** The engine may have named colours for the theme before. */
	_colorCanvas(): void {
		const isSheet = app.map.getDocType() === 'spreadsheet';
		app.sectionContainer?.setClearColor(
			themeColor(isSheet ? '--color-background-document' : '--color-canvas'),
		);
		app.sectionContainer?.setDocumentBackgroundColor(themeColor('--color-background-document'));
	},

	// --- The engine

	rememberThemeSentWithLoad(this: UIManager, darkTheme: boolean, darkBackground: boolean): void {
		this.themeSentToCore = darkTheme;
		this.backgroundSentToCore = darkBackground;
	},

	/**
	 * Tells the engine what it doesn't know yet. That of the desktop app may not have heard the load request. With
	 * another theme the engine may choose another ground too, so after a choice of the user it hears of both.
	 */
	pushThemeToCore(this: UIManager, both = window.mode.isOVDesktop()): void {
		// Nothing would be sent. Who comes back has it told then.
		if (!app.idleHandler._active) return;
		const [dark, darkGround] = [isThemeDark(), this.isBackgroundDark()];
		if (both || this.themeSentToCore !== dark) sendTheme('.vyx:ChangeTheme', dark);
		if (both || this.backgroundSentToCore !== darkGround) sendTheme('.vyx:InvertBackground', darkGround);
		this.rememberThemeSentWithLoad(dark, darkGround);
	},
};

function sendTheme(command: string, dark: boolean): void {
	const NewTheme = { type: 'string', value: dark ? 'Dark' : 'Light' };
	app.socket.sendMessage(vyx.write({ command, arguments: { NewTheme } }));
}
