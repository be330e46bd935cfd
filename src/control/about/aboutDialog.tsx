/**
 * Says which server the editor is connected to, and copies that in English for who asks for help. The page template's
 * "about-dialog" has the rest of what it shows. Loaded when it is opened.
 */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { QFUtil } from '../../app/QFUtil';
import { app, type ServerInfo } from '../../core/app';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import type { Child } from '../../dom/markupTypes';
import { vyx } from '../../protocol/input';
import { logLevel } from '../../protocol/session';
import { generateModalId } from '../jsdialog/host/localModals';
import { checkCopyButton, copyText, SHOWN_TIME } from '../modals/copyText';
import { Tooltip } from '../tooltips/Tooltip';
import './aboutDialog.css';

/**
 * The box is opened under this id, while the parts inside it are looked up by ids that begin with
 * MODAL_ID, such as the label and the yes button.
 */
const ID = 'about-dialog-box';
const MODAL_ID = generateModalId(ID);

export async function showAboutDialog(template: HTMLElement): Promise<void> {
	const { uiManager, _debug: debug } = app.map;
	// The template itself stays hidden and unchanged, so each opening fills a new copy. The info
	// element is looked up inside that copy, as the template holds one with the same id.
	const content = template.cloneNode(true) as HTMLElement;
	content.hidden = false;
	content.querySelector('#about-dialog-info')?.append(<dl>{describeServer()}</dl>, describeVendor());
	uiManager.showYesNoButton(ID, app.util.getProductName(), '', _('OK'), '', undefined, undefined, true);
	// What follows hangs on elements of the open box: the content goes before its label, the copy
	// button before the OK button. None of it can be done until the label is in the page.
	const message = await whenOpen();
	message.before(content);
	document.getElementById(`${MODAL_ID}-yesbutton`)?.before(createCopyButton());
	document.getElementById(`${MODAL_ID}-yesbutton-button`)?.focus();

	// For who looks for a fault
	const box = message.parentElement!;
	// The browser counts quick clicks in detail, so only the third of a row toggles the debug
	// panel; a fourth gives 4 and does nothing.
	box.addEventListener('click', ({ detail }) => detail === 3 && debug.toggle());
	// The keys bubble up from what has the focus inside the box, which is the OK button at first.
	box.addEventListener('keyup', ({ key }) => {
		if (key === 'd') debug.toggle();
		else if (key === 'l') toggleServerLog();
	});
}

/** Phones show it in the wizard, which may have to be loaded first. */
async function whenOpen(): Promise<HTMLElement> {
	const message = document.getElementById(`${MODAL_ID}-label`);
	if (message) return message;
	// Looks for the label again every 10 ms and goes on once it exists.
	await new Promise((later) => setTimeout(later, 10));
	return whenOpen();
}

// --- What it says

function describeServer(): Child[] {
	// Without serverInfo the list is empty, and the dialog still opens with the vendor's line.
	const { serverInfo } = app;
	if (!serverInfo) {
		app.console.error('AboutDialog: serverInfo is not available');
		return [];
	}
	const { osInfo, serverId } = serverInfo;
	const discovery = (
		<ExternalLink address={window.makeHttpUrl('/hosting/discovery')}>{serverId}</ExternalLink>
	);
	const licence = () => window.postMobileMessage?.('LICENSE');
	// An entry whose condition fails is a falsy value instead of a line, so its place in the list
	// remains but shows nothing.
	return [
		line('vexawsd-version', _('Version:'), versionOf(serverInfo)),
		// The debug panel shows the next two.
		!window.ThisIsAnApp && line('served-by-cloned', _('Served by:'), [`${osInfo} `, discovery], true),
		!window.ThisIsAnApp && line('wopi-host-id-cloned', _('Host:'), window.wopiHostId, true),
		window.socketProxy && line('slow-proxy', _('Connection:'), _('"Slow Proxy"')),
		window.indirectSocket && line('routeToken', 'RouteToken:', window.routeToken),
		window.enableDebug &&
			line('js-dialog', 'JSDialogs:', <TextButton onClick={showWidgets}>{_('View widgets')}</TextButton>),
		window.ThisIsAnApp &&
			line(
				'license-information',
				_('License:'),
				<TextButton onClick={licence}>{_VYX('.vyx:ShowLicense')}</TextButton>,
			),
	];
}

/**
 * Shared by the dialog and the copied text, so both say the same. Version 1.2 with hash abc and no
 * options gives "1.2 (git hash: abc)"; with options x it ends in "abc x)".
 */
function versionOf({ vexawsdVersion, vexawsdHash, ruzOptions }: ServerInfo): string {
	return `${vexawsdVersion} (git hash: ${[vexawsdHash, ruzOptions].filter(Boolean).join(' ')})`;
}

/**
 * Values are set left to right even where the page runs the other way, as versions and host names
 * would be hard to read otherwise.
 */
function line(id: string, label: string, value: Child, hidden = false): Child {
	return (
		<div id={id} class="about-dialog-info-div" hidden={hidden}>
			<dt>{label}</dt>
			<dd dir="ltr">{value}</dd>
		</div>
	);
}

function describeVendor(): HTMLElement {
	const { copyrightYear, vendor, brandWebsiteURL } = window;
	const website = window.mode.isOVDesktop() && URL.canParse(brandWebsiteURL) && new URL(brandWebsiteURL);
	return (
		<p class="about-dialog-info-div">
			{['©', copyrightYear, vendor].filter(Boolean).join(' ')}
			{website && <ExternalLink address={brandWebsiteURL}>{website.host.replace(/^www\./, '')}</ExternalLink>}
		</p>
	);
}

function ExternalLink({ address, children }: { address: string; children?: Child }): HTMLElement {
	return (
		<a href={address} target="_blank" rel="noopener">
			{children}
			<span class="visuallyhidden"> {_('(opens in new tab)')}</span>
		</a>
	);
}

function TextButton({ onClick, children }: { onClick: () => void; children?: Child }): HTMLElement {
	return (
		<button type="button" class="about-dialog-button" onClick={onClick}>
			{children}
		</button>
	);
}

// --- What it does

function createCopyButton(): HTMLElement {
	const label = _('Copy all version information in English');
	const icon = <img alt="" />;
	// The handler names the button that is still being made; that works because it reads the
	// constant only on a click.
	const button = (
		<button
			type="button"
			id={`${MODAL_ID}-copybutton`}
			class="ui-pushbutton jsdialog has-img"
			aria-label={label}
			data-vexatip={label}
			onClick={() => copyVersionInfo(button)}
		>
			{icon}
		</button>
	);
	QFUtil.setImage(icon as HTMLImageElement, 'lc_copy.svg', app.map);
	Tooltip.attachEventListener(button, app.map);
	return button;
}

async function copyVersionInfo(button: HTMLElement): Promise<void> {
	const { serverInfo, map } = app;
	if (!serverInfo) {
		app.console.error('ServerInfo is not available');
		return;
	}
	// The labels don't go through the translation, which keeps the copy in English. On OVDesktop
	// the version is the only line.
	const lines = [['Version', versionOf(serverInfo)]];
	if (!window.mode.isOVDesktop()) {
		const { osInfo, serverId } = serverInfo;
		lines.push(['Served by', osInfo], ['Server ID', serverId], ['WOPI host', window.wopiHostId]);
	}
	// Values that are empty or blank lose their whole line: with no host id, three of the four
	// lines are copied.
	const known = lines.filter(([, value]) => value.trim());
	try {
		await copyText(known.map(([label, value]) => `${label}: ${value.trim()}\n`).join(''));
	} catch (error) {
		// Returning here keeps the snackbar and the button's check mark for a copy that has
		// succeeded.
		app.console.error('Error copying text to clipboard:', error);
		return;
	}
	map.uiManager.showSnackbar(_('Version information has been copied'), undefined, undefined, SHOWN_TIME);
	checkCopyButton(button);
}

function showWidgets(): void {
	app.socket.sendMessage(vyx.write({ command: '.vyx:WidgetTestDialog' }));
	app.map.uiManager.closeModal(MODAL_ID);
}

function toggleServerLog(): void {
	const { socket } = app;
	// The state is kept on the socket, not in the dialog, so it outlasts closing. From unset, the
	// first "l" asks for verbose, the next for default.
	socket.threadLocalLoggingLevelToggle = !socket.threadLocalLoggingLevelToggle;
	const level = socket.threadLocalLoggingLevelToggle ? 'verbose' : 'default';
	socket.sendMessage(logLevel.write(level));
	app.console.debug(`Log level: ${level}`);
}
