/** What each finding of an audit means. */

import { _ } from '../../core/translate';

/**
 * ServerAuditDialog looks an entry up by the finding's code and then its message by the status.
 * "hardwarewarning" with "lowresources" thus gives the text about insufficient hardware, at
 * priority 10. A status without a message gets no row. The wording of a status matters beyond this
 * table: one that starts with "ok" counts as passed, "not_recommended" is a warning, and others
 * are errors, so a new status has to follow that pattern. A link appears only where linkText is
 * set and hasPage is true.
 */
export interface AuditCode {
	/** Lower ones stand first: security to 4, set-up from 10, the host page from 20. */
	priority: number;
	/** What the documentation calls the matter. */
	linkText?: string;
	/** The page about it has the code as its anchor. */
	hasPage: boolean;
	/** By the finding's status. */
	messages: ReadonlyMap<string, string>;
}

/** Codes and statuses come from the server: only a map has no members of its own. */
export const auditCodes: ReadonlyMap<string, AuditCode> = new Map([
	code('certwarning', 1, 'SDK: ssl-configuration', true, {
		sslverifyfail: _('Your WOPI server is not secure: SSL verification failed'),
		ok: _('No problems with SSL verification detected'),
	}),
	code('contained', 2, 'SDK: nocaps', false, {
		uncontained: _('Documents are not effectively contained: missing capabilities, namespaces and landlock.'),
		ok_landlock: _('Each document is securely contained (landlock)'),
		ok_namespaces: _('Each document is securely contained (Linux namespaces)'),
		ok_capabilities: _('Each document is securely contained (capabilities and chroot)'),
	}),
	code('seccomp', 3, 'SDK: seccomp', false, {
		none: _('BPF filtering of potentially risky system calls (seccomp) is not enabled; a security hazard.'),
		ok: _('System call security filtering enabled'),
	}),
	code('wopihost', 4, 'SDK: wopi-host', true, {
		not_recommended: _('No WOPI host configured: trusting the first host that connects'),
		nogroups: _('No WOPI host is allowed: alias_groups mode is "groups" but no group is defined'),
		groupsignored: _('The alias_groups groups are ignored because the mode is "first", not "groups"'),
		ok: _('The trusted WOPI hosts are configured'),
	}),
	code('hardwarewarning', 10, 'SDK: hardware-requirements', true, {
		lowresources: _(
			'Your server is configured with insufficient hardware resources, which may lead to poor performance.',
		),
		ok: _('Hardware resources are sufficient for optimal performance'),
	}),
	code('bindmounted', 11, 'SDK: bindmount', true, {
		slow: _('Slow Kit jail setup with copying, cannot bind-mount.'),
		ok: _('Fast kit jail bind mounting enabled'),
		ok_landlock: _('Fast kit jail setup with landlock, nothing to copy or mount'),
		not_recommended: _('Fast kit jail bind mounting not configured'),
	}),
	code('proxy', 12, undefined, false, {
		slow: _('Poorly performing proxying of all network requests.'),
		ok: _('Direct network connection'),
	}),
	code('wsurl', 13, 'SDK: proxy-settings', true, {
		not_recommended: _(
			'Connected with the old WebSocket URL form, which is planned for removal. Check that your proxy passes the compact form through.',
		),
		ok: _('Connected with the compact WebSocket URL form'),
	}),
	code('is_admin', 20, 'SDK: IsAdminUser', true, {
		missing: _('The IsAdminUser property is not set by integration'),
		deprecated: _('Used deprecated is_admin field, integration should use IsAdminUser property instead'),
		ok: _('The IsAdminUser user property is set by integration'),
	}),
	code('postmessage', 21, 'SDK: post-message-initialization', true, {
		ok: _('PostMessage API is initialized'),
		hostnotready: _('Integrator is not ready for PostMessage calls'),
	}),
]);

/**
 * Makes the pair of key and value that the Map above is built from. It has to stay a function
 * declaration: the table calls it while the module loads, before this place is reached, and a
 * constant would not be ready by then. The messages are translated at that moment too, once for
 * the whole session. If two rows had the same name, the later one would win.
 */
function code(
	name: string,
	priority: number,
	linkText: string | undefined,
	hasPage: boolean,
	messages: Record<string, string>,
): [string, AuditCode] {
	// The literal becomes a Map here, so a status such as "constructor" finds nothing, where a
	// plain object would answer with an inherited function.
	return [name, { priority, linkText, hasPage, messages: new Map(Object.entries(messages)) }];
}
