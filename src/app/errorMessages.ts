import { _ } from '../core/translate';

/** What the user reads when something outside the client's control fails. */
export const errorMessages = {
	wrongwopisrc: _('Wrong or missing WOPISrc parameter, please contact support.'),
	emptyhosturl: _(
		'The host URL is empty. The vexawsd server is probably misconfigured, please contact the administrator.',
	),
	storageunavailable: _('The document could not be loaded because its storage is unavailable.'),
	accessdenied: _('The document could not be loaded because access to it was denied.'),
	uploadfile: {
		notfound: _('Uploading file to server failed, file not found.'),
		toolarge: _('Uploading file to server failed, the file is too large.'),
		unsupported: _('This kind of file cannot be inserted.'),
	},
};
