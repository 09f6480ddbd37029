package expo.modules.phone

import android.Manifest
import android.app.Notification
import android.app.PendingIntent
import android.app.Service
import android.content.Intent
import android.content.pm.PackageManager
import android.content.pm.ServiceInfo
import android.os.Build
import android.os.IBinder
import android.util.Log
import androidx.core.app.NotificationChannelCompat
import androidx.core.app.NotificationCompat
import androidx.core.app.NotificationManagerCompat
import androidx.core.content.ContextCompat

/**
 * Keeps sound and microphone on while another app is in front or the phone is locked, and shows a
 * notification for it.
 */
class ConversationService : Service() {
  private var isShown = false
  private val timers by lazy { RunningTimers(application) }

  override fun onBind(intent: Intent?): IBinder? = null

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    val title = intent?.getStringExtra(TITLE) ?: ""
    val text = intent?.getStringExtra(TEXT) ?: ""
    try {
      show(notice(title, text))
      isShown = true
    } catch (refusal: RuntimeException) {
      Log.w("ConversationService", "The app is no longer in front", refusal)
      if (!isShown) stopSelf() // otherwise it keeps its earlier rights
    }
    if (isShown) timers.begin()
    return START_NOT_STICKY
  }

  override fun onDestroy() {
    timers.end()
    super.onDestroy()
  }

  private fun show(notice: Notification) {
    // ServiceCompat would leave out the microphone before Android 14.
    if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.R) {
      startForeground(NOTICE, notice, purposes())
    } else {
      startForeground(NOTICE, notice)
    }
  }

  /** Newer systems refuse the microphone type until the user has allowed the microphone. */
  private fun purposes(): Int {
    val hearing = ServiceInfo.FOREGROUND_SERVICE_TYPE_MEDIA_PLAYBACK
    val permission = ContextCompat.checkSelfPermission(this, Manifest.permission.RECORD_AUDIO)
    val mayListen = permission == PackageManager.PERMISSION_GRANTED
    return if (mayListen) hearing or ServiceInfo.FOREGROUND_SERVICE_TYPE_MICROPHONE else hearing
  }

  private fun notice(title: String, text: String): Notification {
    val channel = NotificationChannelCompat.Builder(CHANNEL, NotificationManagerCompat.IMPORTANCE_LOW)
      .setName(title)
      .setShowBadge(false)
      .build()
    NotificationManagerCompat.from(this).createNotificationChannel(channel)
    val icon = resources.getIdentifier("notification_icon", "drawable", packageName)
    val toApp = packageManager.getLaunchIntentForPackage(packageName)?.let {
      PendingIntent.getActivity(this, 0, it, PendingIntent.FLAG_IMMUTABLE)
    }
    return NotificationCompat.Builder(this, CHANNEL)
      .setContentTitle(title)
      .setContentText(text)
      .setSmallIcon(if (icon != 0) icon else applicationInfo.icon)
      .setContentIntent(toApp)
      .setCategory(NotificationCompat.CATEGORY_CALL)
      .setOngoing(true)
      .build()
  }

  companion object {
    const val TITLE = "title"
    const val TEXT = "text"
    private const val CHANNEL = "conversation"
    private const val NOTICE = 1
  }
}
