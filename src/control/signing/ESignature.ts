/**
 * Signs the document with people's own electronic identity; `map.eSignature`. The engine gives a digest of the
 * document, an outside service has it signed in a window of its own, and the engine writes the signature into the
 * document. The document itself goes nowhere.
 */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { MapEvents } from '../../map/events';
import { commandValuesRequest } from '../../protocol/input';
import {
	type DocumentDigest,
	downloadSignature,
	type FinishedSignature,
	type Preparation,
	type PreparationRequest,
	prepareSignature,
	SIGNED_PATH,
	type SigningMethod,
	type SigningOutcome,
	signatureCommand,
} from '../../protocol/signing';
import { type Country, ESignatureDialog, type Provider } from './ESignatureDialog';
import { countryNames, providerNames } from './names';

/** What the next answer is about. */
type Step = 'digest' | 'preparation' | 'choice' | 'window' | 'download' | 'writing';

/** Milliseconds from one look to the next whether the signing window is still there. Browsers don't tell. */
const LOOKS = 500;

const preferences = { provider: 'eSignatureDefaultProviderId', country: 'eSignatureDefaultCountryCode' };

export class ESignature {
	/** When the engine took the digest. */
	signatureTime = 0;
	/** By which the service knows the prepared document. */
	docId = '';
	popup?: Window;
	signInProgress = false;
	/** The status that follows is that of our own signature. */
	showSignaturesOnNextUpdate = false;
	private step?: Step;
	private watch?: number;

	constructor(
		private readonly map: DocumentView,
		/** Of the service. */
		readonly url: string,
		readonly clientId: string,
	) {
		const { signal } = map;
		map.on('commandvalues', this.onCommandValues, this, signal);
		map.on('commandresult', this.onCommandResult, this, signal);
		map.stateChangeHandler.follow('SignatureStatus', () => this.onSignatureStatus(), signal);
		window.addEventListener('message', (event) => this.onWindowMessage(event), { signal });
	}

	/** Begins, also when an earlier signing is still under way. */
	insert(): void {
		this.endWindow();
		this.closePopup();
		this.step = 'digest';
		app.socket.sendMessage(commandValuesRequest.write({ command: signatureCommand }));
	}

	// --- The digest goes to the service

	onCommandValues({ commandName, commandValues }: MapEvents['commandvalues']): void {
		if (commandName !== signatureCommand || !this.isAwaited('digest', commandName)) return;
		const { signatureTime, digest } = (commandValues ?? {}) as Partial<DocumentDigest>;
		if (typeof signatureTime !== 'number' || typeof digest !== 'string') {
			this.giveUp('The engine gave no digest of the document');
			return;
		}
		this.signatureTime = signatureTime;
		this.step = 'preparation';
		const name = document.querySelector<HTMLInputElement>('#document-name-input')?.value ?? '';
		const body: PreparationRequest = {
			client_id: this.clientId,
			container_type: 'cades',
			files: [{ fileName: name, mimeType: 'application/pdf', fileContent: digest }],
			return_available_methods: true,
			return_method_configs: true,
			signature_redirect: window.makeHttpUrl(SIGNED_PATH),
			nodownload: true,
		};
		// It changes nothing in the document: who has begun may go on while they only read.
		this.map.sendVyxCommand(prepareSignature, { body }, true);
	}

	onCommandResult({ commandName, success, result }: MapEvents['commandresult']): void {
		if (commandName === prepareSignature && this.isAwaited('preparation', commandName)) {
			this.handleSendHashResponse(success === true, result);
		} else if (commandName === downloadSignature && this.isAwaited('download', commandName)) {
			this.handleReceiveSignatureResponse(result);
		} else if (commandName === signatureCommand && this.step === 'writing') {
			this.step = undefined;
			if (success === false) this.giveUp('The engine could not write the signature into the document');
		}
	}

	/** What comes when nobody waits for it belongs to a signing that was given up. */
	private isAwaited(step: Step, answer: string): boolean {
		if (this.step !== step) app.console.warn(`Passed over a late answer about signing: ${answer}`);
		return this.step === step;
	}

	// --- People choose how they sign

	handleSendHashResponse(ok: boolean, response: unknown): void {
		const { message } = (response ?? {}) as { message?: unknown };
		if (!ok || !isPreparation(response)) {
			const reason = ok ? 'unreadable answer' : message;
			this.giveUp(`/api/signatures/prepare-files-for-signing failed: ${reason}`);
			return;
		}
		this.docId = response.doc_id;
		this.step = 'choice';
		const { available_methods: providers, method_configs: methods } = response;
		const dialog = new ESignatureDialog(
			this.map,
			this.createCountryList(methods),
			this.createProviders(providers, methods),
		);
		dialog.setDefaultProviderId(window.prefs.get(preferences.provider, 'd-trust-sign-me-qes-signature'));
		dialog.setDefaultCountryCode(window.prefs.get(preferences.country, 'DE'));
		dialog.open();
	}

	createProviders(providerIds: string[], providerConfigs: SigningMethod[]): Provider[] {
		return providerIds.map((id) => ({
			action_type: id,
			name: nameIn(providerNames, id, 'provider'),
			countryCodes: providerConfigs.find(({ action_type }) => action_type === id)?.supported_countries ?? [],
		}));
	}

	createCountryList(providerConfigs: SigningMethod[]): Country[] {
		const codes = new Set(providerConfigs.flatMap(({ supported_countries }) => supported_countries));
		return [...codes].map((code) => ({ code, name: nameIn(countryNames, code, 'country') }));
	}

	// --- The window of the service

	handleSelectedProvider(countryCode: string, providerId: string): void {
		app.console.log(`attempting to esign using the "${providerId}" provider`);
		window.prefs.set(preferences.country, countryCode);
		window.prefs.set(preferences.provider, providerId);
		const lang = window.vexaParams.get('lang');
		const query = new URLSearchParams({
			client_id: this.clientId,
			doc_id: this.docId,
			method: providerId,
			country: countryCode,
			...(lang && { lang }),
		});
		this.openWindow(`${this.url}/single-method-signature?${query}`);
	}

	private openWindow(address: string): void {
		const { width, height } = screen;
		const place = `left=${width / 4}, top=${height / 4}, width=${width / 2}, height=${height / 2}`;
		const opened = window.open(address, '', `popup, ${place}`);
		if (!opened) {
			this.giveUp('The browser has blocked the signing window');
			return;
		}
		this.popup = opened;
		this.step = 'window';
		this.signInProgress = true;
		this.map.fire('showbusy', { label: _('The document is being signed and will be available shortly') });
		window.addEventListener('beforeunload', this.closePopup);
		let wasClosed = false;
		this.watch = app.timerRegistry.setInterval(
			'signing window',
			() => {
				// What it said at its end may still be on its way.
				if (wasClosed) this.giveUp('The signing window was closed');
				wasClosed = opened.closed;
			},
			LOOKS,
		);
	}

	private onWindowMessage({ source, origin, data }: MessageEvent): void {
		const isFromWindow = this.popup !== undefined && source === this.popup;
		// Other windows have other things to say.
		if (!isFromWindow && !isOutcome(data)) return;
		if (isFromWindow && origin === location.origin && isOutcome(data)) this.handleSigned(data);
		else app.console.warn(`Passed over an answer about signing that is not the service's, from ${origin}`);
	}

	handleSigned(response: SigningOutcome): void {
		this.map.fire('hidebusy');
		// The window stays: people may try again there.
		if (response.type !== 'SUCCESS') {
			app.console.warn(`failed to sign: ${response.error}`);
			return;
		}
		this.endWindow();
		if (!this.closePopup()) return;
		this.step = 'download';
		const body = { client_id: this.clientId, doc_id: this.docId };
		this.map.sendVyxCommand(downloadSignature, { body }, true);
	}

	/** Also when the editor's page is left. */
	readonly closePopup = (): boolean => {
		window.removeEventListener('beforeunload', this.closePopup);
		try {
			this.popup?.close();
			this.popup = undefined;
			return true;
		} catch (error) {
			app.console.error(`failed to close the signing popup: ${error}`);
			return false;
		}
	};

	private endWindow(): void {
		app.timerRegistry.clearInterval(this.watch);
		if (this.signInProgress) this.map.fire('hidebusy');
		this.signInProgress = false;
	}

	// --- The signature goes into the document

	handleReceiveSignatureResponse(response: unknown): void {
		const { status, signed_file_contents: signature } = (response ?? {}) as Partial<FinishedSignature>;
		if (status !== 'OK' || typeof signature !== 'string') {
			this.giveUp(`received signature status is not OK: ${status}`);
			return;
		}
		this.showSignaturesOnNextUpdate = true;
		this.step = 'writing';
		const text = (value: string) => ({ type: 'string', value });
		const values = { SignatureTime: text(String(this.signatureTime)), SignatureValue: text(signature) };
		this.map.sendVyxCommand(signatureCommand, values, true);
	}

	private onSignatureStatus(): void {
		if (!this.showSignaturesOnNextUpdate) return;
		this.showSignaturesOnNextUpdate = false;
		this.map.uiManager.showSnackbar(_('The document has been signed.'));
	}

	/** Nobody must take the document for signed; who wants to can go on from here. */
	private giveUp(reason: string): void {
		app.console.warn(reason);
		this.endWindow();
		this.closePopup();
		this.step = undefined;
		this.showSignaturesOnNextUpdate = false;
		const again = () => this.insert();
		this.map.uiManager.showSnackbar(_('The document has not been signed.'), _('Try again'), again);
	}
}

function nameIn(names: ReadonlyMap<string, string>, id: string, kind: string): string {
	const name = names.get(id);
	if (!name) app.console.warn(`failed to find a human-readable name for ${kind} "${id}"`);
	return name ?? id;
}

function isOutcome(data: unknown): data is SigningOutcome {
	const { type, error } = (data ?? {}) as Partial<SigningOutcome>;
	return type === 'SUCCESS' || (typeof type === 'string' && typeof error === 'string');
}

function isPreparation(response: unknown): response is Preparation {
	const { doc_id, available_methods: providers, method_configs: methods } = (response ?? {}) as Preparation;
	const areTexts = (list: unknown) => Array.isArray(list) && list.every((item) => typeof item === 'string');
	return (
		typeof doc_id === 'string' &&
		areTexts(providers) &&
		Array.isArray(methods) &&
		methods.every((method) => typeof method?.action_type === 'string' && areTexts(method.supported_countries))
	);
}
